namespace Brindle.Battle;

/// <summary>A message for the player from the program that hosts the battle; the engine itself sends none.</summary>
public sealed class ErrorMessagePacket : RemoteBattlePacket
{
    public string? key;
}
