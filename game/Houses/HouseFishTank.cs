using Brindle;
using Nightlore.Engine;

namespace Nightlore;

/// <summary>Schools of the house's fish swim across the tank, one for each kind at a time.</summary>
public sealed class HouseFishTank : Component
{
    private const int FISH_SCHOOL_COUNT_LIMIT = 10;

    [Authored] private float fishSpawnChance = 0.5f;

    /// <summary>An inactive fish with an image; each school is made of copies.</summary>
    [Authored] private SceneObject fishTemplate = null!;
    [Inject] private InjectableInstantiator instantiator = null!;
    private readonly Dictionary<string, HouseFishTankSchool> activeSchools = [];
    private Dictionary<string, int> availableFish = [];
    private float sinceTick = 1;

    public void UpdateFish(List<Duskmere.GuildFishClient>? fish, List<Duskmere.GuildCatClient>? cats) => availableFish = HouseService.Count(fish, cats);

    protected override void OnUpdate()
    {
        sinceTick += Host.Time.Delta;
        if (sinceTick < 1)
            return;
        sinceTick = 0;
        if (activeSchools.Count < Math.Min(availableFish.Count, FISH_SCHOOL_COUNT_LIMIT) && Host.Random.NextSingle() <= fishSpawnChance)
            Spawn();
    }

    private void Spawn()
    {
        var free = availableFish.Where(x => !activeSchools.ContainsKey(x.Key)).ToArray();
        if (free.Length == 0)
            return;
        var (name, count) = free[Host.Random.Next(free.Length)];
        activeSchools[name] = new HouseFishTankSchool(name, count, MakeFish, SceneObject.Rect, Host.Random, () => activeSchools.Remove(name));
    }

    private SceneObject MakeFish() => instantiator.Builder(fishTemplate).SetParent(fishTemplate.Transform.Parent!).Instantiate()!;
}
