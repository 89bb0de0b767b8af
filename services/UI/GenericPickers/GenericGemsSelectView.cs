using Brindle;
using Brindle.Battle;
using CommunityToolkit.Mvvm.ComponentModel;
using Nightlore.Engine;

namespace Nightlore;

/// <summary>The gems of one family, the highest level first.</summary>
public sealed class GemsFamilyRow(ListModel<Gem> gems)
{
    public ListModel<Gem> Gems { get; } = gems;
    public string? FamilyName { get; } = gems.FirstOrDefault()?.FamilyName;
    public string FamilyNamePlusStat => FamilyName + "PlusStat";

    /// <summary>Families come in the order of their first gems.</summary>
    public static List<GemsFamilyRow> GenerateList(IEnumerable<Gem>? gems) =>
        [.. (gems ?? []).GroupBy(static x => x.FamilyName).Select(static x => new GemsFamilyRow(new([.. x])))];

    /// <summary>Free gems come before those in sockets.</summary>
    public static IComparer<GemsFamilyRow> EquippedComparer(IReadOnlySet<string> equipped) =>
        Comparer<GemsFamilyRow>.Create((a, b) => equipped.Contains(a.FamilyName ?? "").CompareTo(equipped.Contains(b.FamilyName ?? "")));
}

/// <summary>Gems for one socket.</summary>
public sealed partial class GenericGemsSelectViewModel : VisualViewModelBase
{
    [ObservableProperty] private List<GemsFamilyRow> gemsFamilies = [];
    [ObservableProperty, NotifyPropertyChangedFor(nameof(HasGems))] private ListModel<Gem> gems = [];
    [ObservableProperty] private IReadOnlySet<string>? equippedFamilies;
    private Action<Gem, int>? onSelect;
    private int gemIndex = -1;

    public bool HasGems => Gems.Count > 0;

    public void Initialize(IEnumerable<Gem> rows, int socket, Action<Gem, int>? selected, IReadOnlySet<string>? equipped)
    {
        EquippedFamilies = equipped;
        Gems = new([.. rows.OrderByDescending(static x => x.Level)]);
        var families = GemsFamilyRow.GenerateList(Gems);
        GemsFamilies = equipped is null ? families : [.. families.Order(GemsFamilyRow.EquippedComparer(equipped))];
        (onSelect, gemIndex) = (selected, socket);
    }

    public void DoSelect(Gem? gem)
    {
        if (gem is not null)
            onSelect?.Invoke(gem, gemIndex);
    }
}

/// <remarks>User objects: the gems, the number of the socket, what to do with the chosen one, and the families that the item has already.</remarks>
public sealed class GenericGemsSelectView : UICanvasComponentView<GenericGemsSelectViewModel>
{
    private IPopupFactory popupFactory = null!;

    public override ViewTransitionType TransitionType => ViewTransitionType.Fade;

    public static void Show(
        IPopupFactory popupFactory, ListModel<Gem> gems, int socket, Action<Gem, int> selected, IReadOnlySet<string>? equippedFamilies = null) =>
        popupFactory.ShowPopupOnTopAsync<GenericGemsSelectView>(gems, socket, selected, equippedFamilies).Forget();

    [Inject]
    public void Constructor(IPopupFactory popups) => popupFactory = popups;

    [Wired]
    public void DoSelect(Gem? gem)
    {
        ViewModel.DoSelect(gem);
        popupFactory.CloseThisPopupAsync(this).Forget();
    }

    protected override void OnViewInitialize(object?[]? userObjects) => ViewModel.Initialize(
        GetUserObjectOrDefault<ListModel<Gem>>(userObjects, 0) ?? [],
        GetUserObjectOrDefault<int>(userObjects, 1),
        (Action<Gem, int>?)userObjects![2],
        GetUserObjectOrDefault<IReadOnlySet<string>>(userObjects, 3));
}
