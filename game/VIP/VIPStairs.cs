using System.Numerics;
using Brindle;
using Duskmere;
using Nightlore.Engine;

namespace Nightlore;

/// <summary>
/// The stairs of loyalty levels, with a lamp on each step that the player has reached. At a new level the character hops up a step and its lamp lights.
/// </summary>
public sealed class VIPStairs : BoundWidget<int>
{
    private const float HopSeconds = 0.4f;
    private const float HopHeight = 60;

    /// <summary>Level ground on both sides of the stairs, enough for the widest window.</summary>
    private const int StepsBeyond = 16;
    private static readonly Vector2 step = new(156, 84);

    [Authored] private PropertyBindingReference<int> m_Level = new();

    /// <summary>Contains the steps. It moves so that the player's step is always at the same place.</summary>
    [Authored] private RectTransform m_Steps = null!;
    [Authored] private VIPStep m_StepTemplate = null!;
    [Authored] private RectTransform m_Figure = null!;

    /// <summary>The sound of a lamp, which plays when it is activated.</summary>
    [Authored] private SceneObject? m_Chime;
    [Inject] private InjectableInstantiator instantiator = null!;

    private readonly List<VIPStep> steps = [];
    private int? shown;

    protected override PropertyBindingReference<int> Reference => m_Level;

    protected override void OnCreated()
    {
        for (var i = -StepsBeyond; i <= Tables.MAX_VIP_LEVEL + StepsBeyond; i++)
        {
            var one = instantiator.Builder(m_StepTemplate.SceneObject).SetParent(m_Steps, false).Instantiate()!.GetComponent<VIPStep>()!;
            ((RectTransform)one.Transform).AnchoredPosition = new(i * step.X, HeightOf(i));
            one.Initialize(i < 0 || i > Tables.MAX_VIP_LEVEL ? null : i);
            steps.Add(one);
        }
        base.OnCreated();
    }

    protected override void OnValue(int level)
    {
        if (shown == level)
            return;
        var place = new Vector2(-level * step.X, -HeightOf(level));
        if (shown is not { } before || level < before)
        {
            m_Steps.AnchoredPosition = place;
            Light(level, seconds: 0);
        }
        else
        {
            Tween.MoveAnchored(m_Steps, place, HopSeconds).Ease("InOutCubic").Then(() => Arrive(level));
            var ground = m_Figure.AnchoredPosition;
            Tween.Value(SceneObject, 0, 1, HopSeconds, x => m_Figure.AnchoredPosition = ground with { Y = ground.Y + HopHeight * MathF.Sin(x * MathF.PI) });
        }
        shown = level;
    }

    private void Arrive(int level)
    {
        Light(level, HopSeconds);
        m_Chime?.SetActive(false);
        m_Chime?.SetActive(true);
    }

    private void Light(int level, float seconds)
    {
        foreach (var one in steps)
            one.Show(level, seconds);
    }

    private static float HeightOf(int level) => Math.Clamp(level, 0, Tables.MAX_VIP_LEVEL) * step.Y;
}

/// <summary>One step with its lamp.</summary>
public sealed class VIPStep : Component
{
    [Authored] private Label m_Number = null!;
    [Authored] private SceneObject m_Lamp = null!;
    [Authored] private CanvasGroup m_Light = null!;
    [Authored] private CanvasGroup m_Chosen = null!;
    private int? level;

    /// <param name="number">The step's level; null for the ground on both sides, which has no lamps.</param>
    public void Initialize(int? number)
    {
        level = number;
        m_Number.Text = number?.ToString(System.Globalization.CultureInfo.InvariantCulture) ?? "";
        m_Lamp.SetActive(number is not null);
    }

    public void Show(int player, float seconds)
    {
        var (light, chosen) = (level <= player ? 1 : 0, level == player ? 1 : 0);
        if (seconds == 0)
            (m_Light.Alpha, m_Chosen.Alpha) = (light, chosen);
        else
            (_, _) = (Tween.Alpha(m_Light, light, seconds), Tween.Alpha(m_Chosen, chosen, seconds));
    }
}
