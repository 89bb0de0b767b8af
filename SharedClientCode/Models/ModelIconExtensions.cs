using Brindle.Battle;

namespace Brindle;

/// <summary>Addresses of the pictures that belong to content.</summary>
public static class ModelIconExtensions
{
    public static string SpriteThumbnailAddress(this Model model, bool isEvolved = false) =>
        $"Thumbnails/{ImageName(model, isEvolved)}.png";

    public static string SpriteThumbnailCharacterAddress(string characterName) => $"Thumbnails/{characterName}.png";

    public static string SpriteFullSizeAddress(this Model model, bool isEvolved = false) =>
        "FS" + ImageName(model, isEvolved);

    /// <param name="icon">The house's icon, as <c>GuildIncidental.GetIcon</c> gives it.</param>
    public static string GuildIconAddress(string icon) => "GuildIcon_" + icon;

    public static string? SpriteFullSizeRarityFrameAddress(this Monster monster) => monster.Rarity switch
    {
        MonsterRarity.SR => "Frame_SR",
        MonsterRarity.SSR => null,
        _ => "Frame_R",
    };

    /// <summary>Accessories may share a picture, and have a second one once evolved.</summary>
    private static string ImageName(Model model, bool isEvolved) => model switch
    {
        Accessory accessory => accessory.Image + (isEvolved ? "E" : ""),
        SubAccessory accessory => accessory.Image + (isEvolved ? "E" : ""),
        _ => model.Name,
    };
}
