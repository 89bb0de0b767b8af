using Brindle;

namespace Nightlore;

/// <summary>Moves an actor's mouth while it speaks.</summary>
public interface IDialogueMouth
{
    /// <summary>Moves the mouth by the voice that is playing.</summary>
    void SetAudiolineMouthInput(AudioUnit audioUnit);

    /// <summary>By itself, for lines without a voice of their own.</summary>
    void SetAutoMouthInput(float speed);
    void ClearAutoMouthInput();

    /// <summary>Called when the whole text is shown: only a mouth that moves by itself closes.</summary>
    void OnInterruptClearOnlyAutoMouthInputWhenNoVoice();
}
