namespace Nightlore.Engine;

/// <summary>Gives assets that some part of the engine knows by name, without a file of their own.</summary>
public sealed record AssetMaker(Type AssetType, Func<string, bool> Has, Func<string, object> Make, Action<object>? Unload = null);
