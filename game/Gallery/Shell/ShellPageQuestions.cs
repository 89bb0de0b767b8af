using System.Collections;
using Duskmere;
using Nightlore.Engine;

namespace Nightlore;

/// <summary>Buttons for all questions and messages of the shell itself.</summary>
public sealed class ShellPageQuestions : Component
{
    [Inject] private PopupFactory popups = null!;
    [Inject] private PopupFactoryHudController hud = null!;

    [Wired]
    public void Warn() => popups.ShowWarningPopupOnTopForKeyAsync("UI/Locked").Forget();

    [Wired]
    public void AskFirst() =>
        popups.ShowSkippableConfirmationPopupOnTopAsync([], "HideSummonConfirmationUntilUTX", 1, "UI/LockedTitle", "UI/LockedMessage").Forget();

    [Wired]
    public async Task AskName()
    {
        if (await popups.ShowPopupOnTopAsync<GenericTextInputView>(null, null, null, null, null, 300L) is { } view)
            await view.GetTextAsync();
    }

    [Wired]
    public async Task AskBirthday()
    {
        if (await popups.ShowPopupOnTopAsync<GenericDateInputView>() is { } view)
            await view.GetDateAsync(31, 10);
    }

    [Wired]
    public void AskOpinion() => popups.ShowPopupOnTopAsync<FeedbackPromptView>().Forget();

    [Wired]
    public void GiveRewards() => RewardsLootView.Show(popups, new PackagePayout { Currency = new() { ["Gold"] = 1200 }, Mobs = ["CharWesAcademy"] });

    [Wired]
    public void TellNews() => NewsItemView.Show(popups, new(new() { Title = "UI/NewsABookCameBack", Textlong = "UI/NewsABookCameBackText" }));

    [Wired]
    public void SendToast() => ((NotificationOverlayCanvas)hud.Hud!).RunQueue(NotificationOverlayType.ServerNotification, ShowToast);

    private IEnumerator ShowToast()
    {
        var toast = popups.InjectableInstantiator.Builder(Host.Part<TemplateLibrary>().Get("Shell/Toast"))
            .SetParent(((NotificationOverlayCanvas)hud.Hud!).Transform).InstantiateAs<NotificationOverlayElement>()!;
        toast.Item = new WarningNotificationMessage("Somebody left a kettle on.");
        toast.Show(true);
        yield return Pause.Seconds(2);
        toast.Show(false);
        yield return Pause.Seconds(0.5);
        toast.SceneObject.Destroy();
    }
}
