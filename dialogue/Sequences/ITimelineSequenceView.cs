using Nightlore.Engine;

namespace Nightlore;

/// <summary>A part of a sequence that has something to do before its screen closes.</summary>
public interface ISequenceClosing
{
    void OnSequenceClosing();
}

/// <summary>The screen that plays a sequence: a story in drawn panels on a timeline.</summary>
public interface ITimelineSequenceView
{
    void PlayFromResource(StorySequenceHeaders headers);

    /// <summary>Takes the place of closing the screen.</summary>
    Action? OnSequenceCompleted { get; set; }
    Action? OnFastForwardChanged { get; set; }
    SceneObject SceneObject { get; }
    Button? SkipButton { get; }
    Action? OnAutoPlayChanged { get; set; }

    /// <summary>Plays on by itself; otherwise the reader turns the pages.</summary>
    bool IsAutoPlay { get; set; }

    /// <summary>The time at which the reader skipped; -1 when that didn't happen.</summary>
    double SkipTime { get; set; }
    void AttributionSendEvent(string eventName, IReadOnlyDictionary<string, string> eventValues);

    /// <summary>The end of a page was reached. True when the screen waits there.</summary>
    bool RequestWaitForInput(string name);

    /// <summary>On to the next page, or to the end.</summary>
    void RequestContinue();
}
