using CommunityToolkit.Mvvm.ComponentModel;
using CommunityToolkit.Mvvm.Messaging;
using Nightlore.Engine;

namespace Brindle;

/// <summary>
/// The base of every screen's view model. It exists as long as its view, is notified of the view's changes through its hooks, and owns the assets
/// that the screen loads: they are released three seconds after the view's exit. A derived class gets its own services in its constructor; code that
/// needs the members below starts in <see cref="OnViewModelConstructorFinished"/>.
/// </summary>
public abstract partial class VisualViewModelBase()
    : ObservableRecipient(Host.Current.Part<GameMessenger>().Messenger), IVisualViewModel, IAssetScope, IVisualViewModelHasUserObjects, IHasViewActivationState
{
    private readonly CancellationTokenSource leaving = new();
    private bool isViewBackgrounded;

    /// <summary>Recipients that are registered here are unregistered when the view is destroyed.</summary>
    protected IMessenger viewMessenger = null!;

    public InjectableInstantiator Instantiator { get; private set; } = null!;
    public object?[]? UserObjects { get; set; }
    public bool IsViewActive { get; set; }
    public bool IsViewBackgrounded { get => isViewBackgrounded; set => SetProperty(ref isViewBackgrounded, value); }

    /// <summary>Cancelled when the view exits.</summary>
    protected CancellationToken Leaving => leaving.Token;

    [Inject]
    public void Constructor(IAssetCatalogService assetCatalogService, InjectableInstantiator instantiator, IMessenger messenger)
    {
        (this.assetCatalogService, Instantiator, viewMessenger) = (assetCatalogService, instantiator, messenger);
        assetScopeLookup = new(assetCatalogService, this);
    }

    public virtual void OnEntered() { }

    public virtual void OnExited() => leaving.Cancel();

    public virtual void OnReturned() { }

    public virtual void OnBackgrounded() { }

    public virtual void OnViewModelConstructorFinished() { }

    public virtual void OnViewModelDestroyed() => viewMessenger?.UnregisterAll(this);

    public void SendMessage<TMessage>(TMessage message) where TMessage : class => viewMessenger.Send(message);

    public void Inject<T>(T instance) where T : class => Instantiator.Inject(instance);

    public InjectableInstantiationBuilder<T> InstantiatorBuild<T>(T template) where T : EngineObject => Instantiator.Builder(template);
}
