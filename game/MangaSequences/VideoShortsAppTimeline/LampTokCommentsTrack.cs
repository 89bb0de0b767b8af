/*
 * Feeds comments into the app's view while a comments clip is active. Mix runs the cycle: it picks
 * the clip, shows or hides the box, and calls AddNext once the time kept in nextBetween is
 * reached. Without an active clip both fields are reset, so the next clip starts afresh and adds
 * its first comment at once.
 */
using Nightlore.Engine;

namespace Nightlore;

/// <summary>Adds comments to the app at the pace of the latest active clip.</summary>
public sealed class LampTokCommentsTrack : TimelineTrack<LampTokCommentsClip>
{
    private int currentCommentIndex = -1;
    private double nextBetween;

    protected override void Mix(TimelineDirector director, in TimelineFrame frame)
    {
        if (LampTokSequenceDirector.Of(director) is not { } app)
            return;
        LampTokCommentsClip? clip = null;
        // The loop doesn't stop at a match, so where clips overlap the last active one in the list
        // wins.
        for (var i = 0; i < Clips.Count; i++)
            clip = Clips[i].IsActive ? Clips[i] : clip;
        var view = app.View;
        view?.ShowCommentsBox(clip is not null);
        if (clip is null)
        {
            (currentCommentIndex, nextBetween) = (-1, 0);
            if (view is not null)
                view.ControlledByPlayableGraph = false;
            return;
        }
        // While the view is still null the fields stay untouched, so no comment is skipped.
        if (view is null)
            return;
        if (frame.Time >= nextBetween)
        {
            view.ControlledByPlayableGraph = true;
            AddNext(app, view, clip, frame.Time, director.Duration);
        }
        if (view.ControlledByPlayableGraph)
            view.UpdateByPlayableGraph();
    }

    /// <summary>
    /// Without Random the index runs past the end, and then nothing more is added. With Random it
    /// wraps: three comments starting at 2 give 2, 0, 1, 2.
    /// </summary>
    private void AddNext(LampTokSequenceDirector app, LampTokFragment view, LampTokCommentsClip clip, double now, double longest)
    {
        if (clip.Comments.Count == 0)
            return;
        // A random clip starts at a random comment and then takes the others in order.
        currentCommentIndex = !clip.Random ? currentCommentIndex + 1
            : currentCommentIndex < 0 ? view.Host.Random.Next(clip.Comments.Count)
            : (currentCommentIndex + 1) % clip.Comments.Count;
        if (currentCommentIndex < clip.Comments.Count)
            view.AddComment(app.Localization.GetLocalizedString(clip.Comments[currentCommentIndex]) ?? "");
        var (least, most) = clip.Delay;
        // Delays of 1 and 3 with a random 0.5 give 2, so a comment added at 10 is followed at 12.
        nextBetween = now + Math.Clamp(least == most ? least : float.Lerp(least, most, view.Host.Random.NextSingle()), 0, longest);
    }
}
