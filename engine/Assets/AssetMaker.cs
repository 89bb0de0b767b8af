namespace Nightlore.Engine;

/// <summary>Creates assets that have no file of their own, but a name that some part of the engine knows.</summary>
public sealed record AssetMaker(Type AssetType, Func<string, bool> Has, Func<string, object> Make, Action<object>? Unload = null);
