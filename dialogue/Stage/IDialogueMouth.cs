using Brindle;

namespace Nightlore;

/// <summary>Moves an actor's mouth while it speaks.</summary>
public interface IDialogueMouth
{
    /// <summary>By the voice that is heard.</summary>
    void SetAudiolineMouthInput(AudioUnit audioUnit);

    /// <summary>By itself, for lines without a voice of their own.</summary>
    void SetAutoMouthInput(float speed);
    void ClearAutoMouthInput();

    /// <summary>Called when the whole text is shown: only a mouth that moves by itself closes.</summary>
    void OnInterruptClearOnlyAutoMouthInputWhenNoVoice();
}
