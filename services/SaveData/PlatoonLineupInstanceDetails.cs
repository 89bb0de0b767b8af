using Brindle.Battle;
using CommunityToolkit.Mvvm.ComponentModel;

namespace Nightlore;

/// <summary>A line-up as screens show it: six places, a lock and the power of all. Code that changes a place has to ask for the new power.</summary>
public sealed partial class PlatoonLineupInstanceDetails(int rank, IModelMultiContainerProvider cacheProvider) : ObservableObject
{
    [ObservableProperty] private bool locked;
    [ObservableProperty] private long power;

    /// <summary>Always six; null for an empty place.</summary>
    [ObservableProperty] private MonsterInstanceDetails?[] instances = new MonsterInstanceDetails?[PlatoonUtility.Characters];

    public int AvailableSpotsCount => Locked ? 0 : Instances.Count(static x => x is null);
    public int MobCount => Instances.Count(static x => x is not null);
    public IEnumerable<MonsterInstance> GetMonsterInstances => Instances.OfType<MonsterInstanceDetails>().Select(static x => x.Instance);

    public bool IsEmptyAt(int characterIndex) => GetInstanceDetails(characterIndex) is null;

    public MonsterInstanceDetails? GetInstanceDetails(int charIndex) => Instances.ElementAtOrDefault(charIndex);

    public void Clear() => Instances = new MonsterInstanceDetails?[PlatoonUtility.Characters];

    public void SetInstance(MonsterInstance item, int charIndex) => Instances[charIndex] = new(rank, item, cacheProvider);

    public void RemoveAt(int index) => Instances[index] = null;

    /// <summary>Fills the list with the names of the line-up's characters, without gaps.</summary>
    public int GetMobs(List<string> mobs)
    {
        mobs.Clear();
        mobs.AddRange(Instances.OfType<MonsterInstanceDetails>().Select(static x => x.ModelType));
        return mobs.Count;
    }

    public void UpdatePower() => Power = Instances.Sum(static x => x?.Power ?? 0);
}
