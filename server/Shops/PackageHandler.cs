using Duskmere;

namespace Nightlore.Server;

/// <summary>Tells what packages contain. Unknown names are left out.</summary>
internal sealed class PackageHandler : RequestHandler<PackageRequest, PackageResponse>
{
    public override PackageResponse Answer(PackageRequest request, Call call)
    {
        var response = new PackageResponse();
        response.Incidentals.Packages = (request.Pkgs ?? []).Distinct().Where(call.Content.Packages.ContainsKey).ToDictionary(x => x, call.Content.Payout);
        return response;
    }
}
