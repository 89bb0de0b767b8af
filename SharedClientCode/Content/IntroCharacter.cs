/*
 * Pairs a character's name with the layered model to show.
 */
namespace Duskmere;

public sealed class IntroCharacter
{
    public string Name { get; set; } = null!;
    public string LayeredModel { get; set; } = null!;
}
