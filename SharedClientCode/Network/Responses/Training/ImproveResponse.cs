namespace Duskmere;

/// <summary>Answers everything that improves or resets a character or an item; what changed comes along as a side effect.</summary>
public sealed class ImproveResponse : GameResponse;
