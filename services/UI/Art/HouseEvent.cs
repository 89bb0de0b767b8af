using Brindle;
using Duskmere;
using Nightlore.Engine;

namespace Nightlore;

/// <summary>Shows the house of a bound character; hidden for characters without one.</summary>
public sealed class HouseEvent : BoundWidget<string>
{
    /// <summary>The short name, as <c>CharacterName</c> has it.</summary>
    [Authored] private PropertyBindingReference<string> m_Character = new();

    /// <summary>Gets the house's name as its variable "name".</summary>
    [Authored] private LocalizeTextEvent? house;
    [Authored] private AssetImageEvent? crest;

    /// <summary>White ones; they take the house's colour.</summary>
    [Authored] private List<Graphic> tinted = [];

    protected override PropertyBindingReference<string> Reference => m_Character;

    protected override void OnValue(string? value)
    {
        var team = value is null ? null : Constants.MobShortNameToTeam.GetValueOrDefault(value);
        crest?.ChangeImageForAddress(team is null ? null : ModelIconExtensions.GuildIconAddress(team));
        foreach (var graphic in tinted)
            graphic.Color = Host.Part<Theme>().ColorOf(team is null ? "moon300" : "of" + team);
        if (house is null)
            return;
        if (team is not null)
            house.SetLocalizedArg("name", "UI", team + "Name");
        house.SceneObject.SetActive(team is not null);
    }
}
