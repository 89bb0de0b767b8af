using Duskmere;

namespace Nightlore.Server;

internal sealed class BannersHandler : RequestHandler<BannersRequest, BannersResponse>
{
    public override BannersResponse Answer(BannersRequest request, Call call) =>
        request.ClaimFree is null ? new() { Banners = [], Refresh = call.NextDay } : throw new UnansweredException("claims of free chests");
}
