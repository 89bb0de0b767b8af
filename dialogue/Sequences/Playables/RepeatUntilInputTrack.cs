using Nightlore.Engine;

namespace Nightlore;

/// <summary>Plays a part again and again until the reader presses the bound button, or <see cref="RepeatUntilInput.DoSkip"/> is called.</summary>
public sealed class RepeatUntilInputTrack : TimelineTrack<RepeatUntilInput>
{
    [Authored] private SceneObject bound = null!;

    protected override void OnBuilt(TimelineDirector director)
    {
        for (var i = 0; i < Clips.Count; i++)
            Clips[i].Listen(bound.GetComponent<Button>());
    }
}
