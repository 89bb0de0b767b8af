namespace Duskmere;

public sealed class PackageResponse : GameResponse;
