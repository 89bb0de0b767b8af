using Brindle;
using Nightlore.Engine;

namespace Nightlore;

/// <summary>Types a text while its clip comes in, and takes it back while the clip goes.</summary>
public sealed class TextTypewriterTrack : TimelineTrack<TextTypewriterClip>
{
    [Authored] private Label bound = null!;
    [Authored] private TypewriterStyleGroup StyleGroup;
    private readonly List<TextWord> units = [];
    private float shown = -1;

    protected override void OnBuilt(TimelineDirector director) => bound.LaidOut += ShowAgain;

    protected override void Mix(TimelineDirector director, in TimelineFrame frame)
    {
        if (shown == TotalWeight || !bound.SceneObject.ActiveInHierarchy)
            return;
        shown = TotalWeight;
        Apply();
    }

    protected override void OnDestroyed()
    {
        bound.LaidOut -= ShowAgain;
        if (!bound.IsDestroyed)
            bound.Restore();
    }

    private void ShowAgain(Label label)
    {
        if (shown >= 0)
            Apply();
    }

    private void Apply()
    {
        if (StyleGroup == TypewriterStyleGroup.Everything)
        {
            bound.Color = bound.Color.WithAlpha(shown);
            return;
        }
        var layout = bound.Layout;
        CollectUnits(layout);
        var reached = units.Count * shown;
        var quads = layout.Alter();
        for (var i = 0; i < units.Count; i++)
        {
            var alpha = Math.Clamp(reached - i, 0, 1);
            for (var at = units[i].First; at < units[i].End && at < quads.Length; at++)
                quads[at].Alpha = alpha;
        }
    }

    private void CollectUnits(TextLayout layout)
    {
        units.Clear();
        switch (StyleGroup)
        {
            case TypewriterStyleGroup.Word:
                layout.CollectWords(units);
                // The characters between two words appear with the first one.
                for (var i = 0; i < units.Count; i++)
                    units[i] = units[i] with { End = i + 1 < units.Count ? units[i + 1].First : layout.CharacterCount };
                break;
            case TypewriterStyleGroup.Line:
                foreach (var line in layout.Lines)
                    units.Add(new(line.First, line.End));
                break;
            default:
                for (var i = 0; i < layout.CharacterCount; i++)
                    units.Add(new(i, i + 1));
                break;
        }
    }
}

public sealed class TextTypewriterClip : TimelineClip;

/// <summary>Gives the components of a sequence their texts.</summary>
public sealed class TextSequenceDirector : Component
{
    [Inject] private IEngineLocalization localization = null!;

    public IEngineLocalization Localization => localization;
}
