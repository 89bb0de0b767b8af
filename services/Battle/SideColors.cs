using Nightlore.Engine;

namespace Nightlore;

/// <summary>The blue and red with which battles show what is good and what is bad for the player's side.</summary>
public static class SideColors
{
    public static readonly Color Friend = Color.Parse("#2D9CDB");
    public static readonly Color Foe = Color.Parse("#BE3455");
}
