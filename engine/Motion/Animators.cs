namespace Nightlore.Engine;

/// <summary>Moves all running animators on, once per frame.</summary>
internal sealed class Animators(Host host) : SteppedComponents<Animator>(host, FrameStep.Animators, static x => x.Step());
