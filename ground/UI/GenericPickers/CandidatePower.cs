using System.Globalization;
using Brindle;
using Nightlore.Engine;

namespace Nightlore;

/// <summary>A marked place that somebody can take.</summary>
/// <param name="Power">Of whoever stands there; 0 when nobody does.</param>
public sealed record OpenPlace(long Power)
{
    /// <summary>Where strength doesn't count: what somebody would bring, ready to show.</summary>
    public Func<MonsterInstanceDetails, string>? Brings { get; init; }
}

/// <summary>A substitute's power; while a place is marked, what the team would gain or lose by the change.</summary>
public sealed class CandidatePower : Component
{
    [Authored] private PropertyBindingReference<long> m_Power = new();
    [Authored] private PropertyBindingReference<OpenPlace> m_Place = new();
    [Authored] private PropertyBindingReference<MonsterInstanceDetails> m_Character = new();

    /// <summary>Stands before powers only.</summary>
    [Authored] private SceneObject? icon;
    private long power;
    private MonsterInstanceDetails? character;
    private OpenPlace? place;

    protected override void OnEnabled()
    {
        m_Power.Bind(this, SetPower);
        m_Place.Bind(this, SetPlace);
        m_Character.Bind(this, SetCharacter);
    }

    protected override void OnDisabled()
    {
        m_Power.Unbind(SetPower);
        m_Place.Unbind(SetPlace);
        m_Character.Unbind(SetCharacter);
    }

    private void SetPower(long value)
    {
        power = value;
        Show();
    }

    private void SetCharacter(MonsterInstanceDetails? value)
    {
        character = value;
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
        var brings = character is null ? null : place?.Brings?.Invoke(character);
        icon?.SetActive(brings is null);
        label.Text = brings ?? gain.ToString(place is null ? "N0" : "+#,0;−#,0;0", CultureInfo.InvariantCulture);
        // White is the colour of the label's style.
        label.Color = brings is not null || place is not null && gain > 0 ? Host.Part<Theme>().ColorOf("moss") : Color.White;
    }
}
