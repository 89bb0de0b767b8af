using Brindle;
using Brindle.Battle;
using Duskmere;
using Nightlore.Engine;

namespace Nightlore;

/// <summary>Shows all guests of an invitation.</summary>
/// <remarks>User object: the server's answer.</remarks>
public sealed class SummonResultsView : UICanvasComponentView<SummonResultsViewModel>
{
    private const double PassingSeconds = 1.5;

    public override ViewTransitionType TransitionType => ViewTransitionType.Fade;

    /// <summary>Shows the guests. Completes when the player has left.</summary>
    public static Task ShowAsync(IPopupFactory popupFactory, SummonResponse response, Action? stands = null) =>
        SummonPreview.ShowAsync<SummonResultsView>(popupFactory, stands, response);

    [Wired]
    public void DoOpenRewardsLoot() => ViewModel.OpenRewardsLoot();

    protected override void OnViewInitialize(object?[]? userObjects) => ViewModel.Initialize(GetUserObjectOrDefault<SummonResponse>(userObjects, 0));

    protected override void OnViewEnter(object?[]? userObjects)
    {
        if (ViewModel.IsPassing)
            PassAsync().Forget();
    }

    private async Task PassAsync()
    {
        await Wait.Seconds(PassingSeconds);
        if (!IsExited)
            await ViewModel.PopupFactory.CloseThisPopupAsync(this);
    }
}

/// <summary>One of the guests who stand behind the best one.</summary>
public sealed class SummonGuestElement : ListElementT<RarityPackageItemData>
{
    public bool IsNew => Item is { IsNew: true };

    /// <summary>Whether the player had the guest before, so that it brings a token.</summary>
    public bool IsDouble => Item is { IsNew: false };

    public bool IsPostcard => Item?.Model is not (null or Monster);

    /// <summary>The guest's character; null for a postcard.</summary>
    public string? CharacterName => (Item?.Model as Monster)?.CharacterName;

    [Wired]
    public void Introduce() => (ContentProvider as SummonGuestList)?.Introduce(Item);

    protected override void HandleAfterItemChanged(RarityPackageItemData? old, RarityPackageItemData? value)
    {
        OnPropertyChanged(nameof(IsNew));
        OnPropertyChanged(nameof(IsDouble));
        OnPropertyChanged(nameof(IsPostcard));
        OnPropertyChanged(nameof(CharacterName));
    }
}

[DefaultListElement(typeof(SummonGuestElement))]
public sealed class SummonGuestList : ListModelContentProvider<RarityPackageItemData>
{
    [Inject] private IModelMultiContainerProvider catalogue = null!;
    [Inject] private IPopupFactory popups = null!;

    public void Introduce(RarityPackageItemData? guest) => InfoPopups.Show(guest, canSell: false, catalogue, popups);
}
