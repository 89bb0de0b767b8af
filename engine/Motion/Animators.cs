namespace Nightlore.Engine;

/// <summary>Moves all running animators on, once per frame.</summary>
internal sealed class Animators
{
    private readonly List<Animator> running = [];
    private readonly List<Animator> stepping = [];

    public Animators(Host host) => host.On(FrameStep.Animators, Step);

    public void Add(Animator animator) => running.Add(animator);

    public void Remove(Animator animator) => running.Remove(animator);

    private void Step()
    {
        stepping.AddRange(running);
        foreach (var animator in stepping)
        {
            if (!animator.IsRunning)
                continue;
            try
            {
                animator.Step();
            }
            catch (Exception e)
            {
                Log.Exception(e, $"{animator}");
            }
        }
        stepping.Clear();
    }
}
