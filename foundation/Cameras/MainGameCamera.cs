using Nightlore.Engine;

namespace Brindle;

public interface IMainGameCamera
{
    Camera EngineCamera { get; }
    void PopFromStack(Camera camera);

    /// <summary>Adds the camera to the stack. Returns its index there, or -1 when it already was in the stack.</summary>
    int PushToStack(Camera camera);
}

/// <summary>The camera that draws the world. The cameras of screens are in its stack.</summary>
[Requires(typeof(Camera))]
public sealed class MainGameCamera : Component, IMainGameCamera
{
    private Camera? camera;

    public Camera EngineCamera => camera != null ? camera! : camera = GetComponent<Camera>()!;

    public int PushToStack(Camera overlay)
    {
        var stack = EngineCamera.Stack;
        if (stack.Contains(overlay))
            return -1;
        stack.Add(overlay);
        return stack.Count - 1;
    }

    public void PopFromStack(Camera overlay) => EngineCamera.Stack.RemoveAll(x => ReferenceEquals(x, overlay));
}
