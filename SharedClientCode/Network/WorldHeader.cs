namespace Duskmere;

/// <summary>Tells which world answers, because several may have the same address in turn, and one may move. It is no secret.</summary>
public static class WorldHeader
{
    public const string Name = "World";
}
