/*
 * Drives the app from the timeline and holds the data of its clips. LampTokTrack.Mix starts or
 * stops the app as its first clip becomes active or inactive, and writes names and counters to the
 * view on each frame once it exists. LampTokClip also remembers the director found when it was
 * built, which the track uses to stop the app on destruction.
 */
using Nightlore.Engine;

namespace Nightlore;

/// <summary>Shows the app for short films during its first clip. Likes and comments grow over the whole timeline.</summary>
public sealed class LampTokTrack : TimelineTrack<LampTokClip>
{
    [Authored] private float InitialLikes = 100;
    [Authored] private float InitialCommenters = 10;

    protected override void Mix(TimelineDirector director, in TimelineFrame frame)
    {
        if (Clips.Count == 0 || LampTokSequenceDirector.Of(director) is not { } app)
            return;
        // Only the first clip counts; further clips on this track have no effect.
        var clip = Clips[0];
        if (!clip.IsActive)
        {
            app.StopApp();
            return;
        }
        app.StartApp();
        if (app.View is not { } view)
            return;
        // Set on each frame rather than once, because the view appears only some frames after
        // StartApp and earlier calls would be lost.
        app.SetUserNameLocalizeKey(clip.UserNameLocalizeKey);
        app.SetMessageLocalizeKey(clip.MessageLocalizeKey);
        // At 15 of 60 seconds part is 0.25, so 100 initial likes and 400 from the clip show 200. A
        // zero duration gives 1, which avoids the division and shows the final counts.
        var part = director.Duration > 0 ? (float)Math.Clamp(frame.Time / director.Duration, 0, 1) : 1;
        view.Likes = InitialLikes + part * clip.Likes;
        view.Commenters = InitialCommenters + part * clip.Commenters;
        view.Followers = clip.Followers;
    }

    protected override void OnDestroyed() => Clips.FirstOrDefault()?.Director.Live()?.StopApp();
}

public sealed class LampTokClip : TimelineClip
{
    [Authored] private string m_UserNameLocalizeKey = "";
    [Authored] private string m_MessageLocalizeKey = "";
    [Authored] private float m_Likes;
    [Authored] private float m_Commenters;
    [Authored] private float m_Followers;

    public string UserNameLocalizeKey => m_UserNameLocalizeKey;
    public string MessageLocalizeKey => m_MessageLocalizeKey;
    public float Likes => m_Likes;
    public float Commenters => m_Commenters;
    public float Followers => m_Followers;
    internal LampTokSequenceDirector? Director { get; private set; }

    /// <summary>
    /// Of can create the extension, so it is called here and not while the track is being
    /// destroyed.
    /// </summary>
    protected override void OnBuilt(TimelineDirector director) => Director = LampTokSequenceDirector.Of(director);
}

public sealed class LampTokCommentsClip : TimelineClip
{
    [Authored] private string[] m_Comments = [];
    [Authored] private bool m_Random;

    /// <summary>Shortest and longest delay between two comments, in seconds.</summary>
    [Authored] private System.Numerics.Vector2 m_RandomDelayBetweenComments = new(1, 1);

    public IReadOnlyList<string> Comments => m_Comments;
    public bool Random => m_Random;
    public (float Least, float Most) Delay => (m_RandomDelayBetweenComments.X, m_RandomDelayBetweenComments.Y);
}
