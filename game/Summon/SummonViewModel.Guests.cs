using Brindle;
using Brindle.Battle;
using CommunityToolkit.Mvvm.ComponentModel;
using CommunityToolkit.Mvvm.Messaging;
using Duskmere;
using Nightlore.Engine;

namespace Nightlore;

/// <summary>Shows the guests one by one, then all of them.</summary>
public sealed partial class SummonViewModel : IRecipient<SkipNonSSRMessage>
{
    [ObservableProperty] private bool isShowingResults;
    [ObservableProperty] private bool skipNonSSR;
    [ObservableProperty] private bool showSkipNonSSRButton;

    private bool isShowingNonSSR;

    /// <summary>The button lies on the guests' own popups.</summary>
    public void Receive(SkipNonSSRMessage message) => DoSkipNonSSRCharacters();

    public void DoSkipNonSSRCharacters()
    {
        if (!ShowSkipNonSSRButton)
            return;
        SkipNonSSR = true;
        ShowSkipNonSSRButton = false;
        if (isShowingNonSSR)
            popupFactory.ClosePopupOnTopImmediate();
    }

    private async Task ShowSummonResults(SummonResponse response)
    {
        IsShowingResults = true;
        var pictures = response.WonTypes!.Distinct().Select(x => LoadAssetAssetHandle<Sprite>("FS" + x)).ToArray();
        IAudioScope? sound = null;
        try
        {
            await WaitForFilmsAsync();
            sound = audioManager.CreateScope(0, staging.Owner);
            if (staging.ResultsTheme is { } theme)
                audioManager.PlayAudioClip(theme, AudioChannelType.BGM, new() { stopExistingAudio = true }, sound);
            (SkipNonSSR, ShowSkipNonSSRButton) = (false, true);
            for (var i = 0; i < response.WonTypes!.Count; i++)
                await ShowGuestAsync(catalogue.Find(response.WonTypes[i]), NewGuests.IsNew(response.WonTypes, i, inventory));
            (ShowSkipNonSSRButton, IsShowingResults) = (false, false);
            if (await popupFactory.ShowPopupOnTopAsync<SummonResultsView>(response) is { } results)
                await results.WaitForExitAsync();
        }
        finally
        {
            (ShowSkipNonSSRButton, IsShowingResults, isShowingNonSSR) = (false, false, false);
            foreach (var picture in pictures)
                ReleaseHandle(picture);
            if (sound is not null)
                audioManager.ReleaseScope(sound);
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
