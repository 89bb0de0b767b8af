using Brindle;
using Nightlore.Engine;

namespace Nightlore;

/// <summary>A toast for each message from a character. A tap on it opens the chat.</summary>
public sealed class StoryChatMessageNotificationReceiver : ToastReceiver<StoryChatMessageNotificationMessage>
{
    /// <summary>Seconds until the toast has arrived and the phone sounds.</summary>
    private const float SoundDelay = 1;

    [Authored] private NotificationOverlayElement StoryChatMessageElement = null!;
    [Authored] private AudioClip notificationSound = null!;
    [Inject] private IPopupFactory popupFactory = null!;
    [Inject] private IAudioManager audio = null!;
    [Inject] private IShellPlayer player = null!;

    protected override NotificationOverlayType Kind => NotificationOverlayType.StoryChatMessage;
    protected override NotificationOverlayElement Toast => StoryChatMessageElement;
    protected override Action Tap => NotificationTapped;

    [Wired]
    public void NotificationTapped() => Lead(x => popupFactory.ShowPopupOnTopAsync<StoryChatView>(x.ChatName).Forget());

    protected override bool Prepare(StoryChatMessageNotificationMessage message)
    {
        if (!player.IsInitialTutorialDone)
            return false;
        audio.PlayAudioClip(notificationSound, AudioChannelType.SFX, new() { delay = SoundDelay });
        return true;
    }
}
