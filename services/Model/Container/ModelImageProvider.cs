/*
 * Forms picture addresses from a model's own base address and an optional part name in brackets,
 * then loads them into the caller's asset scope. Icons go through the thumbnail factory, full-size
 * pictures through the other one, and each loading method uses the address method beside it.
 */
using Brindle;
using Brindle.Battle;
using Nightlore.Engine;

namespace Nightlore;

/// <summary>The part of a thumbnail that a place needs.</summary>
public enum IconShapeType
{
    /// <summary>
    /// This name and Square are written into the address as text, so renaming either changes which
    /// picture is asked for.
    /// </summary>
    Rectangle,
    Square,
    None,
}

/// <summary>
/// T is contravariant, so the one provider for Model can also be used where a provider for Monster
/// or another kind of model is wanted.
/// </summary>
public interface IModelImageProvider<in T>
{
    string IconAddress(T model, IconShapeType iconShape, bool isEvolved);
    Task<Sprite?> IconSpriteAsync(T model, IconShapeType iconShape, IAssetScope assetScope, bool isEvolved);
    string ImageAddress(T model, string? spriteSuffix, bool isEvolved);
    Task<Sprite?> ImageSpriteAsync(T model, string? spriteSuffix, IAssetScope assetScope, bool isEvolved);
}

/// <summary>Pictures of all content: small icons and full size. A missing picture is no error; there is just none.</summary>
[GameService]
public sealed class ModelImageProvider(
    CharacterThumbnailFactory characterThumbnailFactory, CharacterFullSizeSpriteFactory characterFullSizeSpriteFactory, ILogger logger)
        : IModelImageProvider<Model>
{
    /// <summary>
    /// With a base address "x", Square gives "x[Square]" and None gives plain "x".
    /// </summary>
    public string IconAddress(Model model, IconShapeType iconShape, bool isEvolved) =>
        model.SpriteThumbnailAddress(isEvolved) + (iconShape is IconShapeType.Rectangle or IconShapeType.Square ? $"[{iconShape}]" : "");

    public async Task<Sprite?> IconSpriteAsync(Model model, IconShapeType iconShape, IAssetScope assetScope, bool isEvolved)
    {
        // Declared outside the try so that the log can show it; it is still empty there if forming
        // the address itself failed.
        var address = "";
        try
        {
            address = IconAddress(model, iconShape, isEvolved);
            return await characterThumbnailFactory.GetSpriteOrDefaultAsync(address, assetScope);
        }
        catch (Exception e)
        {
            logger.LogException(e);
            logger.LogError(nameof(ModelImageProvider),
                $"Error loading sprite for {model?.Name ?? "Unknown Model"} at {address}, type:{iconShape}, evolved:{isEvolved}.");
            // The failure is only logged here; the caller still receives the same exception.
            throw;
        }
    }

    public string ImageAddress(Model model, string? spriteSuffix, bool isEvolved) =>
        model.SpriteFullSizeAddress(isEvolved) + (string.IsNullOrEmpty(spriteSuffix) ? "" : $"[{spriteSuffix}]");

    public Task<Sprite?> ImageSpriteAsync(Model model, string? spriteSuffix, IAssetScope assetScope, bool isEvolved) =>
        characterFullSizeSpriteFactory.GetSpriteOrDefaultAsync(ImageAddress(model, spriteSuffix, isEvolved), assetScope);
}
