namespace Duskmere;

public sealed class GuildDataResponse : GameResponse;
