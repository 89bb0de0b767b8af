/*
 * Pairs a row with its chance and a rarity mark, and notifies bound views when any changes.
 */
using CommunityToolkit.Mvvm.ComponentModel;

namespace Nightlore;

/// <summary>How likely something is, in percent.</summary>
public sealed partial class PackageItemOddsData : ObservableObject
{
    [ObservableProperty] private float percent;
    [ObservableProperty] private PackageItemData? packageItem;
    [ObservableProperty] private bool isRare;
}
