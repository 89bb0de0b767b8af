namespace Brindle.Battle;

/// <summary>One visible effect on one monster.</summary>
public sealed class EffectEntry
{
    public int target;
    public int user;
    public string? effect;

    /// <summary>Negative for a heal.</summary>
    public long damage;

    public long remainingHp;
    public string? text;
    public string? icon;
    public bool isDebuffIcon;
}
