/*
 * Puts three popups of the running event on screen: the choice of floors, the helpers that give a
 * bonus, and the points just earned. A static Show opens each popup, OnViewInitialize fills its
 * view model, and presses are passed on to that model. The choice of floors takes no user object,
 * because its view model listens to the events service. The other two get their content from the
 * caller.
 */
using Autofac;
using Brindle;
using Brindle.Battle;
using CommunityToolkit.Mvvm.ComponentModel;
using Duskmere;
using Nightlore.Engine;

namespace Nightlore;

public sealed class EventStageSelectionView : UICanvasComponentView<EventStageSelectionViewModel>
{
    /// <summary>
    /// How many floors one multiple challenge covers. The view model copies it in Initialize, so
    /// changing it on an open view has no effect.
    /// </summary>
    [Authored] private int extraFloorsToChallenge = Tables.EVENT_MOST_FLOORS;

    public override ViewTransitionType TransitionType => ViewTransitionType.Fade;

    public static void Show(IPopupFactory popupFactory) => popupFactory.ShowPopupOnTopAsync<EventStageSelectionView>().Forget();

    [Wired]
    public void OpenBonus() => ViewModel.OpenBonus();

    [Wired]
    public void DoInvestigate() => ViewModel.DoInvestigate();

    [Wired]
    public void DoChallenge() => ViewModel.DoChallenge();

    [Wired]
    public void DoChallengeMultiple() => ViewModel.DoChallengeMultiple();

    protected override void OnViewInitialize(object?[]? userObjects) => ViewModel.Initialize(extraFloorsToChallenge);

    protected override void OnUpdate()
    {
        base.OnUpdate();
        // A frame without a view model is let pass.
        ViewModel?.UpdateStamina();
    }
}

/// <summary>All characters and postcards that help in the event.</summary>
public sealed partial class EventStageBonusViewModel(IModelMultiContainerProvider catalogue, INLInventoryProvider inventory) : VisualViewModelBase
{
    [ObservableProperty]
    [NotifyPropertyChangedFor(nameof(BonusMobs))]
    private ActiveEventFamilyDetails? details;

    /// <summary>
    /// Worked out again at every read, and empty while Details is null.
    /// </summary>
    public List<BonusItemData> BonusMobs => Details?.BonusMobs(catalogue, inventory) ?? [];
}

/// <remarks>User object: the event.</remarks>
public sealed class EventStageBonusView : UICanvasComponentView<EventStageBonusViewModel>
{
    public override ViewTransitionType TransitionType => ViewTransitionType.Fade;

    public static void Show(ActiveEventFamilyDetails details, IPopupFactory popupFactory) =>
        popupFactory.ShowPopupOnTopAsync<EventStageBonusView>(details).Forget();

    /// <summary>
    /// Opens nothing when no event details can be made from the response.
    /// </summary>
    public static void Show(EventsResponse response, IPopupFactory popupFactory)
    {
        if (ActiveEventFamilyDetails.GenerateDetails(response) is { } details)
            Show(details, popupFactory);
    }

    protected override void OnViewInitialize(object?[]? userObjects) => ViewModel.Details = GetUserObjectOrDefault<ActiveEventFamilyDetails>(userObjects, 0);
}

public sealed partial class EventPointsViewModel : VisualViewModelBase
{
    /// <summary>Points just earned.</summary>
    [ObservableProperty] private long currencyAmount;
}

/// <remarks>User object: the points.</remarks>
public sealed class EventPointsView : UICanvasComponentView<EventPointsViewModel>
{
    public override ViewTransitionType TransitionType => ViewTransitionType.Fade;

    public static void Show(IPopupFactory popupFactory, long amount) => popupFactory.ShowPopupOnTopAsync<EventPointsView>(amount).Forget();

    /// <summary>
    /// The 0L makes the requested type long, the type in which Show passes the amount.
    /// </summary>
    protected override void OnViewInitialize(object?[]? userObjects) => ViewModel.CurrencyAmount = GetUserObjectOrDefault(userObjects, 0, 0L);
}

[Gallery("EventBonus", "Screens")]
public sealed class EventBonusPage() : ScreenPage("EventBonus")
{
    protected override async Task<object?[]> HandAsync(IComponentContext services)
    {
        var events = services.Resolve<EventsService>();
        // The view takes its event from user object 0, so the page holds back until the service
        // has one.
        await Wait.Until(() => events.GetLatestResponse().ActiveEventFamilyDetails is not null);
        return [events.GetLatestResponse().ActiveEventFamilyDetails];
    }
}
