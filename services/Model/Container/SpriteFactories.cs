using Brindle;
using Nightlore.Engine;

namespace Nightlore;

/// <summary>Loads pictures by address into the scope of the object that shows them.</summary>
public abstract class SpriteFactory
{
    /// <summary>Nothing when there is no such picture, or the scope has closed meanwhile.</summary>
    public abstract Task<Sprite?> GetSpriteAsync(string? key, IAssetScope scope);

    public Task<Sprite?> GetSpriteOrDefaultAsync(string? key, IAssetScope scope) => GetSpriteAsync(key, scope);

    public void GetSpriteOrDefault(string? key, IAssetScope scope, Action<Sprite?>? callback)
    {
        TellAsync().Forget();

        async Task TellAsync()
        {
            var sprite = await GetSpriteAsync(key, scope);
            callback?.Invoke(sprite);
        }
    }
}

/// <summary>Lists ask for the same thumbnails again and again: a load that the scope has begun is joined, not repeated.</summary>
[GameService]
public sealed class CharacterThumbnailFactory : SpriteFactory
{
    public override async Task<Sprite?> GetSpriteAsync(string? key, IAssetScope scope)
    {
        if (string.IsNullOrEmpty(key))
            return null;
        if (scope.TryGetHandler<Sprite>(key, out var handle) && handle.IsValid)
        {
            var shared = handle.IsDone ? handle.Result : await handle.WaitAsync();
            if (scope.AssetScopeReleased)
                return null;
            if (handle.IsValid)
                return shared;
        }
        var sprite = await scope.LoadAssetAssetAsync<Sprite>(key);
        return scope.AssetScopeReleased ? null : sprite;
    }
}

/// <summary>Remembers which records have no large picture, and asks for those no more.</summary>
[GameService]
public sealed class CharacterFullSizeSpriteFactory : SpriteFactory
{
    private readonly AssetLibrary library = Host.Current.Part<AssetLibrary>();
    private readonly Dictionary<string, ResourceLocation?> resourceLocations = [];

    public override async Task<Sprite?> GetSpriteAsync(string? key, IAssetScope scope)
    {
        if (string.IsNullOrEmpty(key))
            return null;
        if (!resourceLocations.TryGetValue(key, out var location))
            resourceLocations[key] = location = library.FindLocations(key, typeof(Sprite)).FirstOrDefault();
        return location is null ? null : await scope.LoadAssetAssetAsync<Sprite>(location);
    }
}
