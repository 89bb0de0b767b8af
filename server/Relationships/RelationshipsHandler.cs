using Duskmere;

namespace Nightlore.Server;

internal sealed class RelationshipsHandler : RequestHandler<RelationshipsRequest, RelationshipsResponse>
{
    public override RelationshipsResponse Answer(RelationshipsRequest request, Call call) =>
        request.Claim is null ? new() { Relationships = [], Buffs = new(), Refresh = call.NextDay } : throw new UnansweredException("claims of relationships");
}
