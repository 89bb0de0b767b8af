using Nightlore.Engine;

namespace Brindle;

/// <summary>A service that does something in every frame, before the components do.</summary>
public interface ITickable
{
    void Tick();
}

/// <summary>A service that does something in every frame, after all late updates.</summary>
public interface IPostLateTickable
{
    void PostLateTick();
}

/// <summary>Runs the services of a container scope in every frame, in the order of their registration. If one fails, the others still run.</summary>
public sealed class FrameEntryPoints : IDisposable
{
    private readonly IDisposable[] steps;

    public FrameEntryPoints(IEnumerable<ITickable> tickables, IEnumerable<IPostLateTickable> postLateTickables)
    {
        var (early, late) = (tickables.ToArray(), postLateTickables.ToArray());
        steps =
        [
            Host.Current.On(FrameStep.Ticks, () => Run(early, static x => x.Tick())),
            Host.Current.On(FrameStep.LateTicks, () => Run(late, static x => x.PostLateTick())),
        ];
    }

    public void Dispose()
    {
        foreach (var step in steps)
            step.Dispose();
    }

    private static void Run<T>(T[] services, Action<T> tick) where T : notnull
    {
        foreach (var service in services)
        {
            try
            {
                tick(service);
            }
            catch (Exception e)
            {
                Log.Exception(e, $"{service.GetType().Name} in this frame");
            }
        }
    }
}
