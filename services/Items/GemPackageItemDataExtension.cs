using Brindle.Battle;
using Duskmere;
using Nightlore.Engine;

namespace Nightlore;

/// <summary>Beside a list of rewards: every gem has a row of its own.</summary>
public sealed class GemPackageItemDataExtension : Component
{
    private IModelContainerProvider<Gem>? gems;

    [Inject]
    public void Construct(IModelContainerProvider<Gem> catalogue) => gems = catalogue;

    public void OnBuildFromPackage(PackagePayout payout, List<PackageItemData> rows)
    {
        foreach (var (name, count) in payout.Gems ?? [])
        {
            for (var i = 0; i < count; i++)
                rows.Add(PackageItemDataUtility.ItemDataFromGem(name, gems?.Get(name), 1));
        }
    }
}
