using System.Runtime.InteropServices;

namespace Brindle.Battle;

/// <summary>What an ability looks like: a sequence of steps. Entry i of every list describes step i.</summary>
public sealed class AbilityEffect : Model
{
    /// <summary>Seconds before each step, at normal speed.</summary>
    public List<float>? Delays { get; set; }

    /// <summary>Seconds by which each further target comes later.</summary>
    public float TargetInterval { get; set; }

    public List<string>? Templates { get; set; }
    public List<int>? SortOrderOffsets { get; set; }

    /// <summary>The step at which the damage numbers appear.</summary>
    public List<bool>? DoDamage { get; set; }

    /// <summary>Seconds of camera shake.</summary>
    public List<float>? AddShake { get; set; }

    public List<AbilityEffectPosition>? EffectPosition { get; set; }

    /// <summary>The bone that the effect follows.</summary>
    public List<string>? Bone { get; set; }

    public string? TintBgColor { get; set; }
    public float TintBgDelay { get; set; }
    public float TintBgDuration { get; set; }
    public bool NoHitReactionShake { get; set; }
    public bool NoHurtReaction { get; set; }
    public List<bool>? ShowTextIcon { get; set; }
    public List<bool>? NoFlipEffect { get; set; }
    public List<bool>? ShowHurtReaction { get; set; }

    /// <param name="longestWait">The longest delay that counts, for views that show the effect faster.</param>
    public float EffectLength(float longestWait = float.MaxValue)
    {
        var seconds = 0f;
        foreach (var delay in CollectionsMarshal.AsSpan(Delays))
        {
            seconds += Math.Min(delay, longestWait);
        }

        return seconds;
    }
}
