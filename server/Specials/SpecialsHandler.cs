using Duskmere;

namespace Nightlore.Server;

internal sealed class SpecialsHandler : RequestHandler<SpecialsRequest, SpecialsResponse>
{
    public override SpecialsResponse Answer(SpecialsRequest request, Call call) =>
        new() { Specials = [], Refresh = call.NextDay, Fountains = FountainHandler.FountainsOf(call) };
}
