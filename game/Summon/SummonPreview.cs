/*
 * Presents guests in popups, one at a time. The static ShowAndWaitForExitAsync methods pass the
 * guest and isNew to SummonPreview.ShowAsync, whose task ends when the popup has closed, so a
 * caller can await guest after guest. The base views read these objects by position, so their
 * order must stay the same on both sides. Skipping runs the other way: the popup sends
 * SkipNonSSRMessage to whoever shows the guests and then closes itself.
 */
using Brindle;
using Brindle.Battle;
using CommunityToolkit.Mvvm.ComponentModel;
using CommunityToolkit.Mvvm.Messaging;
using Nightlore.Engine;

namespace Nightlore;

public partial class SummonCharacterPreviewViewModel(IModelMultiContainerProvider catalogue, IPopupFactory popupFactory) : VisualViewModelBase
{
    /// <summary>
    /// VoiceAddress and IsRarest are computed from Details, so bindings to them are refreshed only
    /// through this notification.
    /// </summary>
    [ObservableProperty, NotifyPropertyChangedFor(nameof(VoiceAddress), nameof(IsRarest))] private MonsterInstanceDetails? details;
    [ObservableProperty] private bool isNew;

    /// <summary>Whether more guests follow.</summary>
    [ObservableProperty] private bool hasOthers;

    public bool IsRarest => Details?.Rarity == MonsterRarity.SSR;
    /// <summary>
    /// Falls back to an empty string while there are no details, so PlayVoiceAsync has no null to
    /// pass on.
    /// </summary>
    public string VoiceAddress => Details?.GachaGetVoiceAddress ?? "";
    public IPopupFactory PopupFactory => popupFactory;

    /// <summary>Shows a character that the player doesn't own, at its first level.</summary>
    public void SetName(string name)
    {
        // This instance is made on the spot and holds only the name, so it is given the character
        // provider before Get builds the details from it.
        var instance = new MonsterInstance { ModelType = name };
        instance.CacheSingleton(catalogue.GetProvider<Monster>());
        Details = MonsterInstanceDetails.Get(instance, catalogue, 1);
    }
}

public sealed class SummonCharacterPreviewView : GenericSummonCharacterPreview<SummonCharacterPreviewViewModel>
{
    public override ViewTransitionType TransitionType => ViewTransitionType.None;

    /// <summary>
    /// ShowGuestAsync awaits this, so the next guest comes only after this popup has closed.
    /// </summary>
    public static Task ShowAndWaitForExitAsync(IPopupFactory popupFactory, MonsterInstanceDetails details, bool isNew, Action? stands = null) =>
        SummonPreview.ShowAsync<SummonCharacterPreviewView>(popupFactory, stands, details, isNew);
}

/// <summary>Presents one of the rarest characters, with more light.</summary>
public sealed class SummonSSRCharacterPreviewView : GenericSummonCharacterPreview<SummonCharacterPreviewViewModel>
{
    public override ViewTransitionType TransitionType => ViewTransitionType.None;

    /// <summary>
    /// ShowGuestAsync comes here for characters of rarity SSR, whether or not the player has asked
    /// to skip.
    /// </summary>
    public static Task ShowAndWaitForExitAsync(IPopupFactory popupFactory, MonsterInstanceDetails details, bool isNew, Action? stands = null) =>
        SummonPreview.ShowAsync<SummonSSRCharacterPreviewView>(popupFactory, stands, details, isNew);
}

public partial class SummonPostCardrPreviewViewModel(IModelMultiContainerProvider catalogue, IPopupFactory popupFactory) : VisualViewModelBase
{
    [ObservableProperty] private PostCardInstanceDetails? details;
    [ObservableProperty] private bool isNew;
    [ObservableProperty] private bool hasOthers;

    public IModelMultiContainerProvider CacheProvider => catalogue;
    public IPopupFactory PopupFactory => popupFactory;
}

/// <summary>Base of the popup that presents one postcard.</summary>
/// <remarks>User objects: the postcard, and whether the player didn't have it before.</remarks>
public abstract class GenericSummonPostCardPreview<T> : UICanvasComponentView<T> where T : SummonPostCardrPreviewViewModel
{
    public override ViewTransitionType TransitionType => ViewTransitionType.Fade;

    /// <summary>Skips the remaining guests, including this one, even if it is one of the rarest.</summary>
    [Wired]
    public void SkipOthers()
    {
        // The message goes first: it sets SkipNonSSR before the closing popup lets the loop in
        // ShowGuestsAsync go on. The other way round, the next guest could still appear.
        Messenger!.Send(new SkipNonSSRMessage());
        // The receiver closes a popup only while a guest below SSR is shown, so one of the rarest
        // has to be closed from here.
        ViewModel.PopupFactory.CloseThisPopup(this);
    }

    protected override void OnViewInitialize(object?[]? userObjects)
    {
        ViewModel.Details = GetUserObjectOrDefault<PostCardInstanceDetails>(userObjects, 0);
        ViewModel.IsNew = GetUserObjectOrDefault<bool>(userObjects, 1);
        // Read once, when the popup opens; a later change of the skip button isn't followed.
        ViewModel.HasOthers = SummonPreview.HasOthers(ViewModel.PopupFactory);
    }
}

public sealed class SummonPostCardPreviewView : GenericSummonPostCardPreview<SummonPostCardrPreviewViewModel>
{
    public override ViewTransitionType TransitionType => ViewTransitionType.None;

    public static Task ShowAndWaitForExitAsync(IPopupFactory popupFactory, PostCardInstanceDetails details, bool isNew, Action? stands = null) =>
        SummonPreview.ShowAsync<SummonPostCardPreviewView>(popupFactory, stands, details, isNew);
}

/// <summary>
/// Behaves like SummonPostCardPreviewView, but needs its own type, because ShowPopupOnTopAsync is
/// told by type which popup to show.
/// </summary>
public sealed class SummonSSRPostCardPreviewView : GenericSummonPostCardPreview<SummonPostCardrPreviewViewModel>
{
    public override ViewTransitionType TransitionType => ViewTransitionType.None;

    public static Task ShowAndWaitForExitAsync(IPopupFactory popupFactory, PostCardInstanceDetails details, bool isNew, Action? stands = null) =>
        SummonPreview.ShowAsync<SummonSSRPostCardPreviewView>(popupFactory, stands, details, isNew);
}

internal static class SummonPreview
{
    /// <summary>
    /// Looks through the open popups instead of asking the caller: it is true only if one of them
    /// has a SummonViewModel whose skip button is showing. A preview opened without such a screen
    /// gets false.
    /// </summary>
    public static bool HasOthers(IPopupFactory popupFactory) =>
        popupFactory.FindTopPopup<IVisualBase>(static x => x.ViewModelHandle is SummonViewModel { ShowSkipNonSSRButton: true }) is not null;

    /// <summary>Shows a guest. Completes when the player has closed the popup, or at once if it couldn't be shown.</summary>
    /// <param name="stands">Called once the popup is there.</param>
    public static async Task ShowAsync<T>(IPopupFactory popupFactory, Action? stands, params object?[] userObjects) where T : class, IVisualComponentCanvasView
    {
        var view = await popupFactory.ShowPopupOnTopAsync<T>(userObjects);
        // Runs even if no view came back, and before the wait, so a caller that relies on it isn't
        // held up until the popup closes.
        stands?.Invoke();
        if (view is not null)
            await view.WaitForExitAsync();
    }
}

public sealed partial class PreSummonResultsViewModel : VisualViewModelBase
{
    /// <summary>
    /// The toolkit raises only the first letter, so the generated property is Messagekey.
    /// </summary>
    [ObservableProperty] private string messagekey = "";

    public void Initialize(string key) => Messagekey = key;
}
