namespace Duskmere;

public enum WarCommandType
{
    DeclareAttack,
    AssignPlatoon,
    ReorderPlatoon,
}
