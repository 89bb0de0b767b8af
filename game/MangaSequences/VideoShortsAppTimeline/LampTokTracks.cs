using Brindle;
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
        var clip = Clips[0];
        if (!clip.IsActive)
        {
            app.StopApp();
            return;
        }
        app.StartApp();
        if (app.View is not { } view)
            return;
        app.SetUserNameLocalizeKey(clip.UserNameLocalizeKey);
        app.SetMessageLocalizeKey(clip.MessageLocalizeKey);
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

    protected override void OnBuilt(TimelineDirector director) => Director = LampTokSequenceDirector.Of(director);
}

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
        nextBetween = now + Math.Clamp(least == most ? least : float.Lerp(least, most, view.Host.Random.NextSingle()), 0, longest);
    }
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
