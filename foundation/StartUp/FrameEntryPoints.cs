using Nightlore.Engine;

namespace Brindle;

/// <summary>A service that does something in every frame, before the components do.</summary>
public interface ITickable
{
    void Tick();
}

/// <summary>A service that does something in every frame, behind all late updates.</summary>
public interface IPostLateTickable
{
    void PostLateTick();
}

/// <summary>Runs the services of a container scope in every frame, in the order of their registration. One failure stops no other.</summary>
public sealed class FrameEntryPoints : IDisposable
{
    private readonly ITickable[] tickables;
    private readonly IPostLateTickable[] postLateTickables;
    private readonly IDisposable[] steps;

    public FrameEntryPoints(IEnumerable<ITickable> tickables, IEnumerable<IPostLateTickable> postLateTickables)
    {
        this.tickables = [.. tickables];
        this.postLateTickables = [.. postLateTickables];
        steps = [Host.Current.On(FrameStep.Ticks, Tick), Host.Current.On(FrameStep.LateTicks, PostLateTick)];
    }

    private void Tick()
    {
        foreach (var item in tickables)
        {
            try
            {
                item.Tick();
            }
            catch (Exception e)
            {
                Log.Exception(e, $"{item.GetType().Name}.Tick");
            }
        }
    }

    private void PostLateTick()
    {
        foreach (var item in postLateTickables)
        {
            try
            {
                item.PostLateTick();
            }
            catch (Exception e)
            {
                Log.Exception(e, $"{item.GetType().Name}.PostLateTick");
            }
        }
    }

    public void Dispose()
    {
        foreach (var step in steps)
            step.Dispose();
    }
}
