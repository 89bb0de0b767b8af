namespace Nightlore.Engine;

/// <summary>Names of the 32 object layers. Stages take 20 down to 13.</summary>
public static class Layers
{
    public const int Default = 0;
    public const int UI = 5;
    public const int Backdrop = 6;
    public const int FirstStage = 20;

    /// <summary>A map that stays active below other screens, which have cameras, too.</summary>
    public const int Map = 21;

    /// <summary>The mask of all layers but those of maps and stages, which only their own cameras see.</summary>
    public const int Ordinary = ~(0xFF << FirstStage - 7 | 1 << Map);

    private static readonly string[] names = CreateNames();

    public static int Find(string name) => Array.IndexOf(names, name);

    public static int MaskOf(params ReadOnlySpan<int> layers)
    {
        var mask = 0;
        foreach (var layer in layers)
            mask |= 1 << layer;
        return mask;
    }

    private static string[] CreateNames()
    {
        var all = new string[32];
        Array.Fill(all, "");
        all[Default] = "Default";
        all[UI] = "UI";
        all[Backdrop] = "Backdrop";
        all[Map] = "Map";
        for (var stage = 0; stage < 8; stage++)
            all[FirstStage - stage] = $"Stage{stage}";
        return all;
    }
}
