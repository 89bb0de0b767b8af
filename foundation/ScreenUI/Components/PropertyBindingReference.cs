using System.Collections;
using System.Collections.Specialized;
using System.Globalization;
using Nightlore.Engine;

namespace Brindle;

/// <summary>Converts values for which the usual rules aren't enough.</summary>
public interface IPropertyValueConverter<T>
{
    bool TryConvert(object? value, out T? converted);
}

public interface IBindingReference
{
    string? Binding { get; set; }
    Component? CurrentTarget { get; set; }
    Exception? Error { get; set; }
    void Bind(Component? component, bool disableBindNotification = false);
    void Unbind();
}

/// <summary>
/// A widget's link to one property of a view model, such as <c>Castle.Attackers</c> or <c>Price, Source: ShopView</c>. The widget binds
/// its handler when enabled (the value arrives at once), and unbinds it when disabled. Values flow to the widget only.
/// </summary>
public sealed class PropertyBindingReference<T> : ITemplateText, IBindingReference, IBindingObserver, IDeadEndObserver, IDisposable
{
    [Authored] private string? m_Binding;
    private Action<T?>? onValueChanged;
    private IPropertyValueConverter<T>? propertyValueConverter;
    private BindingText? attached;
    private bool disableBindNotification;
    private bool stillBinding;

    public PropertyBindingReference() { }

    public PropertyBindingReference(string? bindingPath) => m_Binding = bindingPath;

    /// <summary>Raised when the items of a bound list change.</summary>
    public event Action<NotifyCollectionChangedEventArgs>? OnCollectionChanged;

    /// <summary>When a handler is added to a bound reference, all handlers receive the current value.</summary>
    public event Action<T?> OnValueChanged
    {
        add
        {
            onValueChanged += value;
            if (IsBound)
                SendChange();
        }
        remove => onValueChanged -= value;
    }

    public string? Binding { get => m_Binding; set => SetBindingPath(value); }
    public PropertyBindingState? Handle { get; set; }
    public bool IsBound => Handle is { IsBound: true };
    public BindingMetadata? Metadata => Handle?.Metadata;

    /// <summary>The widget that was bound last.</summary>
    public Component? CurrentTarget { get; set; }

    /// <summary>The last failure. A binding that finds a source clears it.</summary>
    public Exception? Error { get; set; }

    public void SetTemplateText(string text) => m_Binding = text;

    public void SetBindingPath(string? path, bool dontUpdateBind = false)
    {
        if (path == m_Binding)
            return;
        m_Binding = path;
        if (!dontUpdateBind)
            UpdateBindingForSourceChange();
    }

    public void SetConverter(IPropertyValueConverter<T>? customConverter) => propertyValueConverter = customConverter;

    public void Bind(Component? component, bool disableBindNotification = false) => Bind(component, null, disableBindNotification);

    /// <summary>
    /// Without a source above the component, nothing is bound, which is no error. A value that can't be shown is an error: it is kept in
    /// <see cref="Error"/> and thrown, while the binding remains.
    /// </summary>
    /// <param name="disableBindNotification">If true, the current value is all that the handlers receive before this returns.</param>
    public void Bind(Component? component, Action<T?>? onValueChanged, bool disableBindNotification = false)
    {
        (stillBinding, this.disableBindNotification) = (true, disableBindNotification);
        try
        {
            if (component == null)
            {
                Unbind();
                return;
            }

            var text = BindingText.Parse(m_Binding);
            if (text.BindsNothing || IsBound && attached == text)
                return;

            Handle?.Dispose();
            CurrentTarget = component;
            propertyValueConverter = component as IPropertyValueConverter<T>;
            if (!TryGetSource(component, text, out var source))
            {
                TellMissingSource(component, text);
                return;
            }

            Error = null;
            if (onValueChanged is not null)
                this.onValueChanged = this.onValueChanged - onValueChanged + onValueChanged;
            attached = text;
            source.Bind(text.Path, this);
        }
        catch (Exception e)
        {
            Error = e;
            throw;
        }
        finally
        {
            stillBinding = false;
        }
    }

    public void Unbind() => Unbind(null);

    /// <summary>Removes the given handler. The others stay: the next <see cref="Bind(Component?, bool)"/> calls them again.</summary>
    public void Unbind(Action<T?>? onValueChanged)
    {
        this.onValueChanged -= onValueChanged;
        CurrentTarget = null;
        Handle?.Dispose();
        Handle = null;
    }

    public void Dispose() => Unbind();

    public T? GetValue() => Handle is { } handle ? ProcessValue(handle.GetValue()) : default;

    object? IBindingObserver.GetValue() => GetValue();

    /// <summary>Reads the value once, without staying bound.</summary>
    public T? GetValueNoBinding(Component? component)
    {
        if (TryGetNode(component) is not { } node)
            return default;
        var value = node.GetValue();
        if (value is null)
            TellDeadEnd(node, component);
        return ProcessValue(value, component);
    }

    /// <summary>Puts a value into the tree for everything that is bound below this property. The source's own property isn't written.</summary>
    public bool SetValue(T? value) => Handle?.SetValue(value) ?? false;

    public bool TrySetValueNoBinding(T? value, Component? component) => TryGetNode(component)?.SetValue(value) ?? false;

    public void OnBoundToState(PropertyBindingState state) => Handle = state;

    public void SendChange()
    {
        if (onValueChanged is not null)
            Call(GetValue());
    }

    void IDeadEndObserver.OnDeadEnd() => TellDeadEnd(Metadata, CurrentTarget);

    public void OnError(Exception error) => Error = error;

    public void OnCompleted() { }

    public void OnNext(PropertyChangeEvent? change)
    {
        if (disableBindNotification && stillBinding)
            return;
        if (CurrentTarget is { IsDestroyed: true })
        {
            Unbind();
            return;
        }

        switch (change)
        {
            case BindPropertyChangeEvent { Value: var value } when onValueChanged is not null:
                Call(ProcessValue(value));
                break;
            case BindPropertyCollectionChangedEvent { EventArgs: var e }:
                OnCollectionChanged?.Invoke(e);
                break;
        }
    }

    public override string ToString() => $"'{m_Binding}' of {CurrentTarget?.ToString() ?? "no widget"}";

    private void UpdateBindingForSourceChange()
    {
        Handle?.Dispose();
        var text = BindingText.Parse(m_Binding);
        if (text.BindsNothing || CurrentTarget == null || !TryGetSource(CurrentTarget, text, out var source))
            return;
        attached = text;
        source.Bind(text.Path, this);
    }

    private static bool TryGetSource(
        Component component, BindingText text, [System.Diagnostics.CodeAnalysis.NotNullWhen(true)] out SourceBindingMetadata? source) =>
        BindingUtility.TryGetSourceBinding(component.Transform, text.SourceType, text.SourceTypeName, out source);

    private BindingMetadata? TryGetNode(Component? component)
    {
        var text = BindingText.Parse(m_Binding);
        if (component == null || text.BindsNothing)
            return null;
        if (TryGetSource(component, text, out var source))
            return source.FindBindingMetadata(text.Path);
        TellMissingSource(component, text);
        return null;
    }

    private static void TellMissingSource(Component component, BindingText text)
    {
        if (text.SourceTypeName is { } name)
            component.Host.Part<TemplateMistakes>().Tell(component, BindingFaults.FindSource(name));
    }

    /// <summary>Reports a member that no such object can have. A path that only can't be followed at the moment is no mistake.</summary>
    private static void TellDeadEnd(BindingMetadata? node, Component? component)
    {
        for (var at = node; at is not null; at = at.Parent)
        {
            if (!at.IsDeadEnd || component == null)
                continue;
            if (BindingUtility.GetSourceBindingMetadata(node) is { Target: { } source }
                && BindingFaults.Find(source.GetType(), node!.PathFromSource, typeof(T)) is { } fault)
            {
                component!.Host.Part<TemplateMistakes>().Tell(component, fault);
            }
            return;
        }
    }

    /// <summary>Calls every handler, even if others fail. The first exception is thrown afterwards.</summary>
    private void Call(T? value)
    {
        Exception? failure = null;
        foreach (var handler in Delegate.EnumerateInvocationList(onValueChanged))
        {
            try
            {
                handler(value);
            }
            catch (Exception e)
            {
                failure ??= e;
            }
        }
        if (failure is not null)
            System.Runtime.ExceptionServices.ExceptionDispatchInfo.Throw(failure);
    }

    private T? ProcessValue(object? value) => ProcessValue(value, CurrentTarget);

    private T? ProcessValue(object? value, Component? component)
    {
        if (value is T fitting)
            return fitting;
        if (value is null)
        {
            TellDeadEnd(Metadata, component);
            return default;
        }
        try
        {
            return Convert(value, component);
        }
        catch (Exception e) when (e is InvalidCastException or ArgumentException)
        {
            var fault = $"is bound to '{m_Binding}', which is {BindingFaults.NameOf(value.GetType())}, not {BindingFaults.NameOf(typeof(T))}";
            if (component != null)
                component.Host.Part<TemplateMistakes>().Tell(component, fault);
            Error = new ToldMistakeException($"{component?.GetType().Name} {fault}", e);
            throw Error;
        }
        catch (Exception e)
        {
            Error = e;
            throw;
        }
    }

    private T? Convert(object value, Component? component)
    {
        if (propertyValueConverter is not null && propertyValueConverter.TryConvert(value, out var converted))
            return converted;
        if (value is IConvertible)
            return (T)System.Convert.ChangeType(value, Nullable.GetUnderlyingType(typeof(T)) ?? typeof(T), CultureInfo.CurrentCulture);
        if (value is IList list)
            return list.Count > 0 ? (T)CopyList(list) : default;
        if (component != null)
            component.Host.Part<TemplateMistakes>()
                .Tell(component, $"is bound to '{m_Binding}', which is {BindingFaults.NameOf(value.GetType())}, not {BindingFaults.NameOf(typeof(T))}");
        return default;
    }

    /// <summary>Copies a list into one of another element type, for widgets that need lists of an interface or base class.</summary>
    private static IList CopyList(IList list)
    {
        if (typeof(T).GenericTypeArguments.FirstOrDefault() is not { } element)
            throw new InvalidCastException($"A list can't be shown as {typeof(T).Name}.");
        var copy = (IList)Activator.CreateInstance(typeof(List<>).MakeGenericType(element))!;
        foreach (var item in list)
            copy.Add(item);
        return copy;
    }
}
