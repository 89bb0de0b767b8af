using System.Numerics;
using Nightlore.Engine;

namespace Nightlore;

/// <summary>Shows a flag for each of the day's declarations: used, on its way to the server, or left.</summary>
public sealed class WarFlags : Component
{
    private const float SecondsToGrow = 0.5f;
    private const float SecondsBetween = 0.1f;

    [Authored] private List<Icon> flags = [];

    /// <summary>Marks the declarations that the server has counted.</summary>
    [Authored] private List<SceneObject> checks = [];
    [Authored] private List<SceneObject> onTheWay = [];

    /// <param name="sent">Includes declarations that the server hasn't counted yet.</param>
    public void Show(int used, int sent, int most)
    {
        var theme = Host.Part<Theme>();
        for (var i = 0; i < flags.Count; i++)
        {
            flags[i].SceneObject.SetActive(i < most);
            flags[i].Color = theme.ColorOf(i < used ? "lamp300" : "moon500");
            checks[i].SetActive(i < used);
            onTheWay[i].SetActive(i >= used && i < Math.Min(sent, most));
        }
    }

    /// <summary>Lets the flags appear one after another.</summary>
    public void Grow()
    {
        for (var i = 0; i < flags.Count; i++)
        {
            flags[i].Transform.LocalScale = Vector3.Zero;
            Tween.Scale(flags[i].Transform, Vector3.One, SecondsToGrow).Ease("OutBack").After(SecondsBetween * i);
        }
    }
}
