namespace Nightlore.Engine;

/// <summary>Creates assets that have no file of their own, but a name that some part of the engine knows.</summary>
public sealed record AssetFactory(Type AssetType, Func<string, bool> Has, Func<string, object> Create, Action<object>? Unload = null);
