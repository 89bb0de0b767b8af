using Duskmere;

namespace Nightlore;

/// <summary>A set of equipment, and how many pieces of it count.</summary>
public sealed class SetModel(string? name = null, int count = 0)
{
    public string? Name { get; set; } = name;
    public int Count { get; set; } = count;
    public string Title => Name + "Title";

    public int Stars => Name switch
    {
        Constants.SET_DIVINE => 4,
        Constants.SET_DRAGON => 3,
        Constants.SET_CRYSTAL or Constants.SET_ADAMANTITE or Constants.SET_MITHRIL or Constants.SET_RUNE => 2,
        _ => 1,
    };
}
