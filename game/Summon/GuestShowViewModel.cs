using Brindle;
using Brindle.Battle;
using CommunityToolkit.Mvvm.ComponentModel;
using CommunityToolkit.Mvvm.Messaging;
using Duskmere;
using Nightlore.Engine;

namespace Nightlore;

/// <summary>An invitation on its way: the films, then the guests one by one, then all of them.</summary>
public abstract partial class GuestShowViewModel(IModelMultiContainerProvider catalogue, IPopupFactory popupFactory, IAudioManager audioManager, INLInventoryProvider inventory)
    : VisualViewModelBase, IRecipient<SkipNonSSRMessage>
{
    [ObservableProperty] private bool canDoSummon;
    [ObservableProperty, NotifyPropertyChangedFor(nameof(CanDoSummon))] private bool isDoingSummonRequest;
    [ObservableProperty] private bool isShowingResults;
    [ObservableProperty] private bool skipNonSSR;
    [ObservableProperty] private bool showSkipNonSSRButton;

    [ObservableProperty, NotifyPropertyChangedFor(nameof(HidesPage))] private bool isReceiving;

    private bool isShowingNonSSR;

    /// <summary>Whoever skips the very first letter has seen enough of the guests, too.</summary>
    private bool isHurried;

    /// <summary>Between film, guests and company the page doesn't show through: whoever is pictured there hasn't come.</summary>
    public bool HidesPage => IsVideoPlaying || IsReceiving;

    public INLInventoryProvider InventoryProvider => inventory;
    protected IModelMultiContainerProvider Catalogue => catalogue;
    protected IPopupFactory PopupFactory => popupFactory;
    protected SummonStaging Staging { get; private set; } = null!;

    public virtual void Initialize(SummonStaging how)
    {
        Staging = how;
        viewMessenger.RegisterAll(this);
        Staging.Films?.RegisterListener(OnVideoFinished);
        CanDoSummon = true;
    }

    public override void OnExited()
    {
        base.OnExited();
        viewMessenger.UnregisterAll(this);
        Staging.Films?.UnregisterListener(OnVideoFinished);
    }

    /// <summary>Once the guests come, the button lies on their own popups.</summary>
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

    /// <param name="won">The guests, in the order in which they come.</param>
    /// <param name="showAll">Ends when the player has seen them together.</param>
    protected async Task ShowGuestsAsync(IReadOnlyList<string> won, Func<Task> showAll)
    {
        IsShowingResults = IsReceiving = true;
        var assets = Staging.Owner.Host.Part<AssetLibrary>();
        var pictures = won.Select(x => assets.LoadAsleepNow<Sprite>("FS" + x)).ToArray();
        // It lies below the films', so that the music of the screens behind doesn't begin wherever one ends.
        var sound = audioManager.CreateScope(0, Staging.Owner);
        try
        {
            ReadPicture(0);
            await WaitForFilmsAsync();
            if (Staging.ResultsTheme is { } theme)
                audioManager.PlayAudioClip(theme, AudioChannelType.BGM, new() { stopExistingAudio = true, LoopForever = true, fadeIn = AudioManagerConstants.FadeDefaultTime }, sound);
            (SkipNonSSR, ShowSkipNonSSRButton) = (isHurried, !isHurried && won.Count > 1);
            for (var i = 0; i < won.Count; i++)
            {
                ReadPicture(i + 1);
                await ShowGuestAsync(catalogue.Find(won[i]), NewGuests.IsNew(won, i, inventory));
            }
            (ShowSkipNonSSRButton, IsShowingResults) = (false, false);
            await showAll();
        }
        finally
        {
            (ShowSkipNonSSRButton, IsShowingResults, IsReceiving, isShowingNonSSR) = (false, false, false, false);
            foreach (var picture in pictures)
                assets.Release(picture);
            audioManager.ReleaseScope(sound);
        }

        // All ten at once would take 70 MB.
        void ReadPicture(int guest)
        {
            if (guest < pictures.Length)
                AssetLibrary.WakeAsync(pictures[guest].Result).Forget();
        }
    }

    /// <summary>Nothing for what this game doesn't know.</summary>
    private async Task ShowGuestAsync(Model? guest, bool isNew)
    {
        isShowingNonSSR = false;
        if (guest is Monster monster)
        {
            var details = MonsterInstanceDetails.Get(monster, catalogue, 0);
            if (monster.Rarity == MonsterRarity.SSR)
            {
                await SummonSSRCharacterPreviewView.ShowAndWaitForExitAsync(popupFactory, details, isNew);
            }
            else if (!SkipNonSSR)
            {
                isShowingNonSSR = true;
                await SummonCharacterPreviewView.ShowAndWaitForExitAsync(popupFactory, details, isNew);
            }
        }
        else if (guest is PostCard postCard && !SkipNonSSR)
        {
            var details = PostCardInstanceDetails.Get(postCard, catalogue, 0)!;
            isShowingNonSSR = postCard.Rarity != MonsterRarity.SSR;
            await (isShowingNonSSR
                ? SummonPostCardPreviewView.ShowAndWaitForExitAsync(popupFactory, details, isNew)
                : SummonSSRPostCardPreviewView.ShowAndWaitForExitAsync(popupFactory, details, isNew));
        }
    }
}
