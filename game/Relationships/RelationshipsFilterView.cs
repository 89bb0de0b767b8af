using Brindle;
using Brindle.Battle;
using CommunityToolkit.Mvvm.ComponentModel;
using Nightlore.Engine;

namespace Nightlore;

public sealed partial class RelationshipsFilterViewModel : VisualViewModelBase
{
    [ObservableProperty] private RelationshipsFilterOptions options = new();
    private Action<RelationshipsFilterOptions>? callback;

    /// <summary>Edits the options of the screen that opened the popup.</summary>
    public void Initialize(RelationshipsFilterOptions? edited, Action<RelationshipsFilterOptions>? completed) =>
        (Options, callback) = (edited ?? new(), completed);

    public override void OnExited()
    {
        base.OnExited();
        callback?.Invoke(Options);
    }
}

/// <remarks>User objects: the options to edit, and a callback for when the player has finished.</remarks>
public sealed class RelationshipsFilterView : UICanvasComponentView<RelationshipsFilterViewModel>
{
    [Authored] private Toggle m_DefaultToggle = null!;
    [Authored] private Toggle m_CompletionToggle = null!;
    [Authored] private Toggle m_MembersToggle = null!;
    [Authored] private Toggle m_FlatToggle = null!;
    [Authored] private Toggle m_PercentToggle = null!;
    [Authored] private List<ElementToggleSetup<BattleStats>> m_StatsToggles = [];

    public override ViewTransitionType TransitionType => ViewTransitionType.Fade;

    public static void Show(RelationshipsFilterOptions options, Action<RelationshipsFilterOptions> completed, IPopupFactory popupFactory) =>
        popupFactory.ShowPopupOnTopAsync<RelationshipsFilterView>(options, completed).Forget();

    [Wired]
    public void SelectAllStats()
    {
        ViewModel.Options.SelectAllStats();
        ShowStats();
    }

    [Wired]
    public void UnselectAllStats()
    {
        ViewModel.Options.UnselectAllStats();
        ShowStats();
    }

    protected override void OnViewInitialize(object?[]? userObjects)
    {
        ViewModel.Initialize(userObjects?.ElementAtOrDefault(0) as RelationshipsFilterOptions,
            userObjects?.ElementAtOrDefault(1) as Action<RelationshipsFilterOptions>);
        var options = ViewModel.Options;
        FollowOrder(m_DefaultToggle, RelationshipFilterOrder.Default);
        FollowOrder(m_CompletionToggle, RelationshipFilterOrder.Completion);
        FollowOrder(m_MembersToggle, RelationshipFilterOrder.Members);
        Follow(m_FlatToggle, options.ShowFlat, on => options.ShowFlat = on);
        Follow(m_PercentToggle, options.ShowPercent, on => options.ShowPercent = on);
        foreach (var setup in m_StatsToggles)
            Follow(setup.Toggle, options.Stats[setup.EnumFlag], on => options.SetStat(setup.EnumFlag, on, refresh: true));

        void FollowOrder(Toggle toggle, RelationshipFilterOrder order) => Follow(toggle, options.Order == order, on =>
        {
            if (on)
                options.Order = order;
        });

        static void Follow(Toggle toggle, bool isOn, Action<bool> changed)
        {
            toggle.SetIsOnWithoutNotify(isOn);
            toggle.OnValueChanged.AddListener(changed);
        }
    }

    private void ShowStats()
    {
        foreach (var setup in m_StatsToggles)
            setup.Toggle.SetIsOnWithoutNotify(ViewModel.Options.Stats[setup.EnumFlag]);
    }
}
