namespace Duskmere;

public sealed class RestoreResponse : GameResponse
{
    [Secret]
    public string? Clid { get; set; }

    public string? Uid { get; set; }
    public long? EraseAt { get; set; }
    public Dictionary<ClientVariable, string>? ClientVariables { get; set; }
}
