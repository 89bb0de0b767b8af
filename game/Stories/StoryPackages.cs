using Duskmere;

namespace Nightlore;

/// <summary>The rewards of episodes and event points. Each package is fetched once.</summary>
[GameService]
public sealed class StoryPackages(PackageService packageService)
{
    private readonly Dictionary<string, PackagePayout> known = [];
    private Task loading = Task.CompletedTask;

    /// <returns>The packages that the server knows.</returns>
    public async Task<IReadOnlyDictionary<string, PackagePayout>> GetAsync(IEnumerable<string> names)
    {
        var wanted = names.ToHashSet();
        // Another screen may have fetched them meanwhile.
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
