namespace Duskmere;

public sealed class CreateResponse : GameResponse
{
    [Secret]
    public string? Clid { get; set; }

    public string? Uid { get; set; }

    /// <summary>The restore code, twelve characters.</summary>
    [Secret]
    public string? RCode { get; set; }
}
