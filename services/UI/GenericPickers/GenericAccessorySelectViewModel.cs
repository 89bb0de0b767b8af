using System.ComponentModel;
using Brindle;
using Brindle.Battle;
using CommunityToolkit.Mvvm.ComponentModel;

namespace Nightlore;

/// <summary>Accessories to choose from, the highest level first.</summary>
public partial class GenericAccessorySelectViewModel(
    PlayerProfile player, IModelMultiContainerProvider cacheProvider) : TwoStepSelectViewModel<AccessoryInstanceDetails>
{
    [ObservableProperty]
    [NotifyPropertyChangedFor(nameof(EmptyAccessoryThumbnailAddress), nameof(HasRing), nameof(HasNeck), nameof(HasEar), nameof(HasBroc), nameof(HasPerf),
        nameof(HasKind), nameof(KindKey), nameof(KindSign), nameof(KindPicture))]
    private ListModel<AccessoryInstanceDetails> accessories = [];

    /// <summary>The kind of the place that they are for, which is known even if there are none.</summary>
    private string? kindOfPlace;

    public int PlayerRank => player.Rank;

    /// <summary>The picture of an empty slot.</summary>
    public string? EmptyAccessoryThumbnailAddress => (Accessories.FirstOrDefault() ?? SelectedDetails)?.EmptyAccessoryThumbnailAddress;
    public bool HasRing => Has(nameof(AccessoryType.Ring));
    public bool HasNeck => Has(nameof(AccessoryType.Neck));
    public bool HasEar => Has(nameof(AccessoryType.Ear));
    public bool HasPerf => Has(nameof(SubAccessoryType.Perf));
    public bool HasBroc => Has(nameof(SubAccessoryType.Broc));

    /// <summary>Whether all are of one kind, as for one place.</summary>
    public bool HasKind => KindKey.Length > 0;
    public string KindKey => kindOfPlace ?? (Accessories.Select(static x => x.TypeName).Distinct().ToArray() is [var only] ? only : "");
    public string KindSign => HasKind ? AccessoryInstanceDetails.SignOf(KindKey) : "";

    /// <summary>Stands for those that aren't there.</summary>
    public string KindPicture => "Dragon" + (HasKind ? KindKey : nameof(AccessoryType.Ring));

    /// <summary>Pieces of the same set that the wearer would have on.</summary>
    public int SetCount => SelectedDetails is { Mi: not null } piece ? piece.SetCount(cacheProvider) : 0;

    protected override IReadOnlyList<AccessoryInstanceDetails> Rows => Accessories;

    public void Initialize(IEnumerable<AccessoryInstanceDetails> rows, Action<AccessoryInstanceDetails>? selected, string? kind = null)
    {
        kindOfPlace = kind;
        Accessories = new([.. rows.OrderByDescending(static x => x.Level).ThenByDescending(static x => x.Rarity)]);
        OnSelect = selected;
    }

    protected override void OnPropertyChanged(PropertyChangedEventArgs e)
    {
        base.OnPropertyChanged(e);
        if (e.PropertyName != nameof(SelectedDetails))
            return;
        OnPropertyChanged(nameof(SetCount));
        OnPropertyChanged(nameof(EmptyAccessoryThumbnailAddress));
    }

    private bool Has(string type) => Accessories.Any(x => x.TypeName == type);
}
