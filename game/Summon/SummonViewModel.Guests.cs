using Brindle;
using Brindle.Battle;
using CommunityToolkit.Mvvm.ComponentModel;
using CommunityToolkit.Mvvm.Messaging;
using Nightlore.Engine;

namespace Nightlore;

/// <summary>From the answer on: the guests one by one, and all of them together.</summary>
public sealed partial class SummonViewModel : IRecipient<SkipNonSSRMessage>
{
    [ObservableProperty] private bool canDoSummon;
    [ObservableProperty, NotifyPropertyChangedFor(nameof(CanDoSummon))] private bool isDoingSummonRequest;
    [ObservableProperty] private bool isShowingResults;
    [ObservableProperty] private bool skipNonSSR;
    [ObservableProperty] private bool showSkipNonSSRButton;

    [ObservableProperty, NotifyPropertyChangedFor(nameof(HidesPage))] private bool isReceiving;

    private bool isShowingNonSSR;

    /// <summary>What the player saw last stays until the next guest stands there.</summary>
    private IDisposable? keptPicture;

    /// <summary>Whether the player has skipped the films, and with them the single guests.</summary>
    private bool isHurried;

    /// <summary>Whether the page is hidden between films and guests, since the characters pictured on it haven't come.</summary>
    public bool HidesPage => IsVideoPlaying || IsReceiving;

    /// <summary>Skips the guests. Once they appear, the button for it is on their popups.</summary>
    public void Receive(SkipNonSSRMessage message) => DoSkipNonSSRCharacters();

    public void DoSkipNonSSRCharacters()
    {
        isHurried |= IsVideoPlaying && CanSkipVideo;
        if (!ShowSkipNonSSRButton)
            return;
        SkipNonSSR = true;
        ShowSkipNonSSRButton = false;
        if (isShowingNonSSR)
            popupFactory.ClosePopupOnTopImmediate();
    }

    /// <param name="won">The guests in the order in which they appear.</param>
    /// <param name="showAll">Shows all guests together. Completes when the player has left them.</param>
    private async Task ShowGuestsAsync(IReadOnlyList<string> won, Func<Task> showAll)
    {
        IsShowingResults = IsReceiving = true;
        var assets = staging.Owner.Host.Part<AssetLibrary>();
        var pictures = won.Select(x => assets.LoadWithoutPixelsNow<Sprite>("FS" + x)).ToArray();
        // Above the screens behind, whose music would go on between the films and the guests, and below the films.
        var sound = audioManager.CreateScope(popupFactory.GetStackDepthForPopup(staging.Owner.GetComponent<IVisualBase>()!), staging.Owner);
        try
        {
            ReadPicture(0);
            await WaitForFilmsAsync();
            if (staging.ResultsTheme is { } theme)
                audioManager.PlayAudioClip(theme, AudioChannelType.BGM,
                    new() { stopExistingAudio = true, LoopForever = true, fadeIn = AudioManagerConstants.FadeDefaultTime }, sound);
            (SkipNonSSR, ShowSkipNonSSRButton) = (isHurried, !isHurried && won.Count > 1);
            for (var i = 0; i < won.Count; i++)
            {
                ReadPicture(i + 1);
                await ShowGuestAsync(catalogue.Find(won[i]), NewGuests.IsNew(won, i, inventory));
                KeepPicture();
            }
            (ShowSkipNonSSRButton, IsShowingResults) = (false, false);
            await showAll();
        }
        finally
        {
            ReleasePicture();
            (ShowSkipNonSSRButton, IsShowingResults, IsReceiving, isShowingNonSSR) = (false, false, false, false);
            foreach (var picture in pictures)
                assets.Release(picture);
            audioManager.ReleaseScope(sound);
        }

        // Only the next picture is loaded ahead; all ten would take 70 MB.
        void ReadPicture(int guest)
        {
            if (guest < pictures.Length)
                AssetLibrary.LoadPixelsAsync(pictures[guest].Result).Forget();
        }
    }

    private void KeepPicture() => keptPicture ??= staging.Owner.Host.Part<Display>().Keep();

    private void ReleasePicture()
    {
        keptPicture?.Dispose();
        keptPicture = null;
    }

    /// <summary>Shows a guest. Does nothing for one that this version of the game doesn't know.</summary>
    private async Task ShowGuestAsync(Model? guest, bool isNew)
    {
        isShowingNonSSR = false;
        if (guest is Monster monster)
        {
            var details = MonsterInstanceDetails.Get(monster, catalogue, 0);
            if (monster.Rarity == MonsterRarity.SSR)
            {
                await SummonSSRCharacterPreviewView.ShowAndWaitForExitAsync(popupFactory, details, isNew, ReleasePicture);
            }
            else if (!SkipNonSSR)
            {
                isShowingNonSSR = true;
                await SummonCharacterPreviewView.ShowAndWaitForExitAsync(popupFactory, details, isNew, ReleasePicture);
            }
        }
        else if (guest is PostCard postCard && !SkipNonSSR)
        {
            var details = PostCardInstanceDetails.Get(postCard, catalogue, 0)!;
            isShowingNonSSR = postCard.Rarity != MonsterRarity.SSR;
            await (isShowingNonSSR
                ? SummonPostCardPreviewView.ShowAndWaitForExitAsync(popupFactory, details, isNew, ReleasePicture)
                : SummonSSRPostCardPreviewView.ShowAndWaitForExitAsync(popupFactory, details, isNew, ReleasePicture));
        }
    }
}
