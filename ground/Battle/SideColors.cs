using Nightlore.Engine;

namespace Nightlore;

/// <summary>Blue and red, wherever a battle tells what is good for the player's side from what is bad for it.</summary>
public static class SideColors
{
    public static readonly Color Friend = Color.Parse("#2D9CDB");
    public static readonly Color Foe = Color.Parse("#BE3455");
}
