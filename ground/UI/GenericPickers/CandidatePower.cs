using System.Globalization;
using Brindle;
using Nightlore.Engine;

namespace Nightlore;

/// <summary>A marked place that somebody can take.</summary>
/// <param name="Power">Of whoever stands there; 0 when nobody does.</param>
public sealed record OpenPlace(long Power);

/// <summary>A substitute's power; while a place is marked, what the team would gain or lose by the change.</summary>
public sealed class CandidatePower : Component
{
    [Authored] private PropertyBindingReference<long> m_Power = new();
    [Authored] private PropertyBindingReference<OpenPlace> m_Place = new();
    private long power;
    private OpenPlace? place;

    protected override void OnEnabled()
    {
        m_Power.Bind(this, SetPower);
        m_Place.Bind(this, SetPlace);
    }

    protected override void OnDisabled()
    {
        m_Power.Unbind(SetPower);
        m_Place.Unbind(SetPlace);
    }

    private void SetPower(long value)
    {
        power = value;
        Show();
    }

    private void SetPlace(OpenPlace? value)
    {
        place = value;
        Show();
    }

    private void Show()
    {
        var (label, gain) = (GetComponent<Label>()!, power - (place?.Power ?? 0));
        label.Text = gain.ToString(place is null ? "N0" : "+#,0;−#,0;0", CultureInfo.InvariantCulture);
        // White is the colour of the label's style.
        label.Color = place is not null && gain > 0 ? Host.Part<Theme>().ColorOf("moss") : Color.White;
    }
}
