/*
 * Gives the list tests a running host with one template in it, and collects what the host logs so
 * that a test can check it. The constructor makes the types known before it parses the template
 * that names them, then steps twice, so tests start with a screen that has been through its first
 * frames. Disposing the stage disposes the host.
 */
using System.Numerics;
using Brindle;
using Nightlore.Engine;

namespace Nightlore.Tests.Lists;

/// <summary>A screen of 1080 x 2340 with one template on it, driven by pointer, wheel and keys.</summary>
public sealed class ListStage : IDisposable
{
    public readonly Host Host = new();
    public readonly GalleryScene Scene;
    public readonly List<string> Log = [];
    public readonly SceneObject Root;

    public ListStage(string template)
    {
        TypeRegistry.Add(typeof(ScrollViewBase).Assembly);
        TypeRegistry.Add(typeof(ListStage).Assembly);
        // The sink is set before the template is parsed and copied, so complaints from the opening
        // are in Log too.
        Host.LogSink = x => Log.Add($"{x.Message} {x.Exception?.Message}");
        ContentFolder.Use(Host, ContentFolder.Find());
        Scene = new(Host);
        Root = ObjectCopier.Copy(Host.Part<TemplateLibrary>().Parse($"<object name=\"Root\"><Canvas/><GraphicRaycaster/>{template}</object>"), null);
        Host.Step();
        Host.Step();
    }

    public T Get<T>(string name) where T : class => Scene.Find<T>(name);

    public RectTransform Rect(string name) => Scene.Object(name).Rect;

    /// <summary>Drags from the middle of an object without letting go.</summary>
    public void Pull(string name, Vector2 by, int steps = 10)
    {
        Scene.Press(name);
        // The start is read after the press. Step i goes to from + by * i / steps, so (0, 100) in
        // ten steps moves 10 at a time and ends exactly at the full distance.
        var from = Host.Part<EventSystem>().PointerOf(0).Position;
        for (var i = 1; i <= steps; i++)
            Scene.MoveTo(from + by * i / steps);
    }

    public void Dispose() => Host.Dispose();
}
