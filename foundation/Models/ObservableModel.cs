using System.ComponentModel;
using CommunityToolkit.Mvvm.ComponentModel;

namespace Brindle;

/// <summary>An observable object that is neither component nor view model. See <see cref="DeferredObservableState"/> for many changes at once.</summary>
public abstract class ObservableModel : ObservableObject, IDisposable
{
    public bool IsDisposed { get; private set; }

    public void Dispose()
    {
        if (!IsDisposed)
            Dispose(disposing: true);
        GC.SuppressFinalize(this);
    }

    protected virtual void Dispose(bool disposing) => IsDisposed = true;

    protected override void OnPropertyChanged(PropertyChangedEventArgs e)
    {
        if (DeferredObservableState.IsLocked)
            Defer(e);
        else
            base.OnPropertyChanged(e);
    }

    /// <summary>A method of its own, because otherwise every change would allocate the closure.</summary>
    private void Defer(PropertyChangedEventArgs e) => DeferredObservableState.DeferAction(() => base.OnPropertyChanged(e));
}
