namespace Nightlore.Engine;

/// <summary>A group of sounds with a common volume, which is multiplied by that of its parent.</summary>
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

    /// <summary>The resulting volume factor, including those of all parents.</summary>
    internal float Gain => Parent is { } parent ? gain * parent.Gain : gain;

    public override string ToString() => Name;
}
