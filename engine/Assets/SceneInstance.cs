using System.Numerics;

namespace Nightlore.Engine;

public enum LoadSceneMode
{
    /// <summary>Unloads every other scene.</summary>
    Single,
    Additive,
}

/// <summary>A scene that was loaded by address: a copy of its template in a scene of its own.</summary>
public sealed record SceneInstance(Scene Scene);

/// <summary>The parent and the place of a template's copy.</summary>
public readonly record struct InstantiationParameters(Transform? Parent, bool InWorldSpace = false, Vector3? Position = null, Quaternion? Rotation = null);
