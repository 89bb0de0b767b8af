namespace Brindle.Battle;

/// <summary>Asks whether automatic play goes on. The answer is a <see cref="ConfirmAutoPlayPacket"/>.</summary>
public sealed class ConfirmAutoPacket : RemoteBattlePacket;
