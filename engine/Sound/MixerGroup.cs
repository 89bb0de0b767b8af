namespace Nightlore.Engine;

/// <summary>What belongs together to the ear, with a volume of its own below that of its parent.</summary>
public sealed class MixerGroup
{
    private volatile float decibels;
    private volatile float gain = 1;

    internal MixerGroup(string name, MixerGroup? parent) => (Name, Parent) = (name, parent);

    public string Name { get; }
    public MixerGroup? Parent { get; }

    /// <summary>0 is as recorded; -80 and below is silence.</summary>
    public float Decibels
    {
        get => decibels;
        set
        {
            decibels = value;
            gain = value <= -80 ? 0 : MathF.Pow(10, value / 20);
        }
    }

    /// <summary>The factor that reaches the ear.</summary>
    internal float Gain => Parent is { } parent ? gain * parent.Gain : gain;

    public override string ToString() => Name;
}
