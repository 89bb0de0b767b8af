namespace Nightlore;

/// <summary>Hears what the reader knows already, while a story is on its way back to where they left it. Nobody sees it, and nobody waits for an answer.</summary>
public interface IOnStoryRemembered
{
    void OnLineRemembered(DialogueLocalizedLine line);

    /// <param name="options">With what was chosen.</param>
    void OnChoiceRemembered(DialogueOptionPlaybackState options) { }
}
