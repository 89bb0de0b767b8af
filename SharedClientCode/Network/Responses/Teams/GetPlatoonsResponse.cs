namespace Duskmere;

public sealed class GetPlatoonsResponse : GameResponse
{
    public GetPlatoonsResponse()
    {
    }

    /// <summary>Copies the pages only.</summary>
    public GetPlatoonsResponse(GetPlatoonsResponse other) =>
        PlatoonPages = other.PlatoonPages?.ToDictionary(page => page.Key, page => new PlatoonPage(page.Value));

    public Dictionary<int, PlatoonPage>? PlatoonPages { get; set; }

    /// <summary>Which page each mode uses.</summary>
    public Dictionary<PlatoonType, int>? PlatoonTypeToPage { get; set; }
}
