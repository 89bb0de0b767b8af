using Nightlore.Engine;

namespace Nightlore;

/// <summary>Films inside the panels of a sequence.</summary>
public sealed class BVideoTrack : TimelineTrack<BVideoClipAsset>
{
    protected override void Prepare(TimelineDirector director, in TimelineFrame frame)
    {
        for (var i = 0; i < Clips.Count; i++)
        {
            if (Clips[i].IsDueSoon(frame.Time))
                Clips[i].PrepareVideo();
        }
    }

    protected override void Mix(TimelineDirector director, in TimelineFrame frame)
    {
        for (var i = 0; i < Clips.Count; i++)
            Clips[i].ShowWeight();
    }
}
