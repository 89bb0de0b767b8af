using System.ComponentModel;
using Brindle;
using CommunityToolkit.Mvvm.ComponentModel;
using Nightlore.Engine;

namespace Nightlore;

/// <summary>Postcards for one character, in the order in which they were given.</summary>
public partial class GenericPostCardSelectViewModel(PlayerProfile player) : TwoStepSelectViewModel<PostCardInstanceDetails>
{
    [ObservableProperty] private MonsterInstanceDetails? owningMob;
    [ObservableProperty] private ListModel<PostCardInstanceDetails> postCards = [];

    public int PlayerRank => player.Rank;

    /// <summary>Pieces of the same set that the character would have on.</summary>
    public int SetCount => SelectedDetails?.SetCount ?? 0;

    protected override IReadOnlyList<PostCardInstanceDetails> Rows => PostCards;

    public void Initialize(MonsterInstanceDetails? owner, IEnumerable<PostCardInstanceDetails> rows, Action<PostCardInstanceDetails>? selected)
    {
        OwningMob = owner;
        PostCards = new([.. rows]);
        OnSelect = selected;
    }

    protected override void OnPropertyChanged(PropertyChangedEventArgs e)
    {
        base.OnPropertyChanged(e);
        if (e.PropertyName == nameof(SelectedDetails))
            OnPropertyChanged(nameof(SetCount));
    }
}

/// <remarks>User objects: the character, the postcards, and what to do with the chosen one.</remarks>
public sealed class GenericPostCardSelectView : TwoStepSelectView<GenericPostCardSelectViewModel, PostCardInstanceDetails>
{
    public static void Show(
        IPopupFactory popupFactory, MonsterInstanceDetails? owner, IEnumerable<PostCardInstanceDetails> postCards, Action<PostCardInstanceDetails> selected) =>
        popupFactory.ShowPopupOnTopAsync<GenericPostCardSelectView>(owner, postCards, selected).Forget();

    protected override void OnViewInitialize(object?[]? userObjects) => ViewModel.Initialize(
        GetUserObjectOrDefault<MonsterInstanceDetails>(userObjects, 0),
        GetUserObjectOrDefault<IEnumerable<PostCardInstanceDetails>>(userObjects, 1) ?? [],
        (Action<PostCardInstanceDetails>?)userObjects![2]);
}
