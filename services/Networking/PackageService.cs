using Duskmere;
using Nightlore.Engine;

namespace Nightlore;

/// <summary>Turns the names of reward packages into what they hold.</summary>
public sealed class PackageService(NetworkService networkService)
{
    /// <summary>What the server doesn't know is missing; nothing at all comes back when the request failed.</summary>
    public async Task<Dictionary<string, PackagePayout>?> GetPackagesDictAsync(List<string> names, ResponseHandling? overrideResponseHandling = null)
    {
        var builder = networkService.Do(new PackageRequest { Pkgs = names });
        if (overrideResponseHandling is { } handling)
            builder.ResponseHandling(handling);
        await Wait.Until(() => networkService.ReloginTask is null);
        return (await builder.FetchForPageAsync<PackageResponse>())?.Incidentals.Packages;
    }

    public async Task<List<PackagePayout>> GetPackagesAsync(List<string> names, ResponseHandling? overrideResponseHandling = null) =>
        [.. (await GetPackagesDictAsync(names, overrideResponseHandling))?.Values ?? Enumerable.Empty<PackagePayout>()];

    public async Task<PackagePayout?> GetPackageAsync(string name, ResponseHandling? overrideResponseHandling = null) =>
        (await GetPackagesAsync([name], overrideResponseHandling)).FirstOrDefault();
}
