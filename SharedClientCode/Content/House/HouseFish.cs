using Brindle.Battle;

namespace Duskmere;

public sealed class HouseFish : Model
{
    public int Weight { get; set; }
    public int Rarity { get; set; }
    public List<string>? FavoriteCats { get; set; }
    public int HouseMedals { get; set; }

    public string ThumbnailAddress => "TN" + Name;

    /// <summary>The one cat that likes the fish best; with several, players have to find out.</summary>
    public string FavoriteCatThumbnailAddress =>
        FavoriteCats is [var only] ? "TN" + only : "TNGuildcat_hidden";
}
