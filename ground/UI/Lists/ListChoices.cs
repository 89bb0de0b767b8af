using Brindle.Battle;
using Duskmere;
using Nightlore.Engine;

namespace Nightlore;

/// <summary>How the player wants to see a list.</summary>
/// <param name="Name">The key of a character's name, when only this character is wanted.</param>
/// <param name="Sort">The key by which the list is sorted first.</param>
public sealed record ListChoice(ElementFlags Elements, MonsterRarityFlags Rarities, string? Name = null, string? Sort = null, bool Ascending = false);

/// <summary>Remembers what was set in each list, also over a restart.</summary>
public sealed class ListChoices(PlayerSave? save = null)
{
    private const string Prefix = "List.";

    private readonly Dictionary<string, ListChoice> withoutSave = [];

    public ListChoice? Find(string list)
    {
        if (save?.Data is not { } data)
            return withoutSave.GetValueOrDefault(list);
        try
        {
            return data.GetCustomString(Prefix + list, null) is { } text ? CommonUtils.Deserialize<ListChoice>(text) : null;
        }
        catch (System.Text.Json.JsonException e)
        {
            Log.Exception(e, $"The saved choice of the list {list}");
            return null;
        }
    }

    public void Keep(string list, ListChoice choice)
    {
        if (save?.Data is not { } data)
        {
            withoutSave[list] = choice;
            return;
        }
        data.SetCustomString(Prefix + list, CommonUtils.Serialize(choice));
        save.WriteAsync().Forget();
    }
}
