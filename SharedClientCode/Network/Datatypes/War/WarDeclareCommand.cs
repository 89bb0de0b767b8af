/*
 * Names only the castle; the declaring guild isn't part of the command.
 */
namespace Duskmere;

public sealed class WarDeclareCommand
{
    public string Castle { get; set; } = null!;
}
