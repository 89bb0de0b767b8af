namespace Duskmere;

public sealed class SpecialsRequest : GameRequest;
