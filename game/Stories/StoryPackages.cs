using Duskmere;

namespace Nightlore;

/// <summary>What episodes and points of events pay. Each package is asked for once.</summary>
[GameService]
public sealed class StoryPackages(PackageService packageService)
{
    private readonly Dictionary<string, PackagePayout> known = [];
    private Task loading = Task.CompletedTask;

    /// <summary>Those that the server knows and could tell.</summary>
    public async Task<IReadOnlyDictionary<string, PackagePayout>> GetAsync(IEnumerable<string> names)
    {
        var wanted = names.ToHashSet();
        // Somebody may be asking for the same ones.
        while (!loading.IsCompleted)
            await loading;
        if (!wanted.All(known.ContainsKey))
            await (loading = LoadAsync([.. wanted.Where(x => !known.ContainsKey(x))]));
        return known;
    }

    public async Task ShowRewardsAsync(List<EventDetails> episodes)
    {
        var packages = await GetAsync(episodes.Select(static x => x.Package).OfType<string>());
        foreach (var episode in episodes)
            episode.Reward ??= packages.GetValueOrDefault(episode.Package ?? "");
    }

    private async Task LoadAsync(List<string> names)
    {
        foreach (var (name, payout) in await packageService.GetPackagesDictAsync(names, ResponseHandling.None) ?? [])
            known[name] = payout;
    }
}
