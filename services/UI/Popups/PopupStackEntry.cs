using Autofac;
using Brindle;
using Nightlore.Engine;

namespace Nightlore;

/// <summary>One popup on the stack or in the pinned list, with all that has to be given back for it.</summary>
public sealed class PopupStackEntry(
    IVisualCanvasBase? popup, PopupScope popupScope, AssetHandle<SceneObject> popupOperation, PopupAssetReferenceSetting setting)
    : IPopupFactoryStackEntry
{
    private float alpha = 1;

    public PopupAssetReferenceSetting Setting => setting;
    public PopupScope PopupScope => popupScope;

    /// <summary>Null until the template is loaded.</summary>
    public IVisualCanvasBase? Popup { get; private set; } = popup;
    public AssetHandle<SceneObject> PopupOperation { get; private set; } = popupOperation;

    /// <summary>The opening failed, and no view will come.</summary>
    public bool IsAbandoned { get; set; }

    /// <summary>The view is fully open, and may hide those below.</summary>
    public bool Stands { get; set; }

    /// <summary>A view above hides this one.</summary>
    public bool IsHidden { get; set; }

    /// <summary>The ring's last place on the view.</summary>
    internal PlaceByKeys? Place { get; set; }

    public IVisualCanvasBase? View => Popup;
    public IPopupCreationSettings Settings => setting;

    public bool IsGone => Popup is null ? IsAbandoned : Popup.IsNullEngineObj();

    /// <summary>The view is invisible until this is called: it has no data and no pictures at first.</summary>
    public void Reveal()
    {
        // A view may have begun to fade in by itself.
        if (Popup.Live()?.RootCanvasGroup is { IsDestroyed: false, Alpha: 0 } group)
            group.Alpha = alpha;
    }

    /// <exception cref="InvalidOperationException">The template can't be loaded, or gives no complete view.</exception>
    public async Task<IVisualCanvasBase> InstantiatePopupAsync()
    {
        if (await PopupOperation.WaitAsync() is not { } template)
            throw new InvalidOperationException($"The template '{setting.Address}' of '{setting.Name}' can't be loaded.", PopupOperation.Failure);
        if (popupScope == null)
            throw new OperationCanceledException($"'{setting.Name}' was closed while it was loading.");

        var builder = popupScope.Container.Resolve<InjectableInstantiator>().Builder(template);
        var instance = builder.UseTemplateName().Instantiate();
        Popup = instance?.GetComponent<IVisualCanvasBase>();
        if (Popup?.ViewModelHandle is null || builder.Failure is not null)
        {
            if (instance != null)
                instance.Destroy();
            Popup = null;
            throw new InvalidOperationException(
                $"The template '{setting.Address}' of '{setting.Name}' gives no complete view with a view model.", builder.Failure);
        }
        Popup.PopupCreationSettings = setting;
        if (Popup.RootCanvasGroup is { } group)
            (alpha, group.Alpha) = (group.Alpha, 0);
        popupScope.SceneObject.Scene!.Add(instance!);
        return Popup;
    }

    public AssetHandle<SceneObject> TakeOperation()
    {
        var operation = PopupOperation;
        PopupOperation = default;
        return operation;
    }
}
