/*
 * Gives components property events and a binding source. OnCreated makes the component the value
 * of its SourceBinding and OnDestroyed disposes that again, each followed by a hook for derived
 * classes. Property setters go through SetProperty, which compares, announces the change, stores
 * the value and announces it once more as done. Properties that hold a task go through SetTask
 * instead, which also starts MonitorTask for a running task, so that the property is announced a
 * second time when the task ends.
 */
using System.ComponentModel;
using System.Runtime.CompilerServices;
using Nightlore.Engine;
using Component = Nightlore.Engine.Component;

namespace Brindle;

/// <summary>
/// A component that announces its changes, and whose properties the widgets on it and below it can bind to: a list's cell, a node of a map.
/// </summary>
public abstract class ObservableComponent : Component, IBindingSourceProvider, INotifyPropertyChanged, INotifyPropertyChanging
{
    public event PropertyChangedEventHandler? PropertyChanged;
    public event PropertyChangingEventHandler? PropertyChanging;

    public SourceBindingMetadata SourceBinding { get; } = new();
    public Component BindingSourceComponent => this;

    /// <summary>Overrides must call the base method, or nothing can bind to the component.</summary>
    protected override void OnCreated()
    {
        // The value is set before the hook runs, so OnAwake already finds the binding source in
        // place.
        SourceBinding.SetValue(this);
        OnAwake();
    }

    protected override void OnDestroyed()
    {
        // OnBindingDestroyed runs after this, so an override can't count on a usable
        // SourceBinding.
        SourceBinding.Dispose();
        OnBindingDestroyed();
    }

    protected virtual void OnAwake() { }

    protected virtual void OnBindingDestroyed() { }

    /// <summary>
    /// The overload that takes a name ends here too, so one override sees every change announced
    /// through these methods.
    /// </summary>
    protected virtual void OnPropertyChanged(PropertyChangedEventArgs e) => PropertyChanged?.Invoke(this, e);

    protected virtual void OnPropertyChanging(PropertyChangingEventArgs e) => PropertyChanging?.Invoke(this, e);

    protected void OnPropertyChanged([CallerMemberName] string? propertyName = null) => OnPropertyChanged(PropertyEvents.Changed(propertyName));

    protected void OnPropertyChanging([CallerMemberName] string? propertyName = null) => OnPropertyChanging(PropertyEvents.Changing(propertyName));

    /// <summary>Stores and announces a value that differs from the old one. Returns true when it does.</summary>
    protected bool SetProperty<T>(ref T field, T newValue, [CallerMemberName] string? propertyName = null) =>
        SetProperty(ref field, newValue, EqualityComparer<T>.Default, propertyName);

    /// <summary>
    /// Handlers of PropertyChanging still read the old value, those of PropertyChanged the new one.
    /// A value that the comparer calls equal isn't stored, even if it is another instance.
    /// </summary>
    protected bool SetProperty<T>(ref T field, T newValue, IEqualityComparer<T> comparer, [CallerMemberName] string? propertyName = null)
    {
        if (comparer.Equals(field, newValue))
            return false;
        OnPropertyChanging(propertyName);
        field = newValue;
        OnPropertyChanged(propertyName);
        return true;
    }

    /// <summary>For a value that is stored elsewhere: the callback stores it.</summary>
    protected bool SetProperty<T>(T oldValue, T newValue, Action<T> callback, [CallerMemberName] string? propertyName = null) =>
        SetProperty(oldValue, newValue, EqualityComparer<T>.Default, callback, propertyName);

    /// <summary>
    /// The callback itself is passed as the model, so the lambda captures nothing and can be
    /// static.
    /// </summary>
    protected bool SetProperty<T>(T oldValue, T newValue, IEqualityComparer<T> comparer, Action<T> callback, [CallerMemberName] string? propertyName = null) =>
        SetProperty(oldValue, newValue, comparer, callback, static (store, value) => store(value), propertyName);

    protected bool SetProperty<TModel, T>(T oldValue, T newValue, TModel model, Action<TModel, T> callback, [CallerMemberName] string? propertyName = null)
        where TModel : class =>
        SetProperty(oldValue, newValue, EqualityComparer<T>.Default, model, callback, propertyName);

    /// <summary>
    /// The callback must do the storing: handlers of PropertyChanged that read the property right
    /// after it would otherwise get the old value.
    /// </summary>
    protected bool SetProperty<TModel, T>(
        T oldValue, T newValue, IEqualityComparer<T> comparer, TModel model, Action<TModel, T> callback, [CallerMemberName] string? propertyName = null)
        where TModel : class
    {
        if (comparer.Equals(oldValue, newValue))
            return false;
        OnPropertyChanging(propertyName);
        callback(model, newValue);
        OnPropertyChanged(propertyName);
        return true;
    }

    /// <summary>Announces the property again when its task ends, even if the task failed.</summary>
    protected bool SetPropertyAndNotifyOnCompletion(ref TaskNotifier? taskNotifier, Task? newValue, [CallerMemberName] string? propertyName = null) =>
        SetTask(taskNotifier ??= new(), newValue, null, propertyName);

    /// <param name="callback">Called when the task ends, even if the property holds another task by then.</param>
    protected bool SetPropertyAndNotifyOnCompletion(
        ref TaskNotifier? taskNotifier, Task? newValue, Action<Task?> callback, [CallerMemberName] string? propertyName = null) =>
        SetTask(taskNotifier ??= new(), newValue, callback, propertyName);

    /// <summary>
    /// The notifier is created at the first assignment and then stays in the caller's field, so
    /// that later calls can compare with the task it holds.
    /// </summary>
    protected bool SetPropertyAndNotifyOnCompletion<T>(ref TaskNotifier<T>? taskNotifier, Task<T>? newValue, [CallerMemberName] string? propertyName = null) =>
        SetTask(taskNotifier ??= new(), newValue, null, propertyName);

    protected bool SetPropertyAndNotifyOnCompletion<T>(
        ref TaskNotifier<T>? taskNotifier, Task<T>? newValue, Action<Task<T>?> callback, [CallerMemberName] string? propertyName = null) =>
        SetTask(taskNotifier ??= new(), newValue, callback, propertyName);

    /// <summary>
    /// Assigning the same task again does nothing and doesn't call the callback. Null or a task
    /// that has already ended is announced once, and its callback runs before this returns.
    /// </summary>
    private bool SetTask<TTask>(ITaskNotifier<TTask> holder, TTask? newTask, Action<TTask?>? callback, string? propertyName) where TTask : Task
    {
        if (ReferenceEquals(holder.Task, newTask))
            return false;

        // Read before the handlers run: a task that ends during them is still monitored, and so
        // its end is still announced.
        var isRunning = newTask is { IsCompleted: false };
        OnPropertyChanging(propertyName);
        holder.Task = newTask;
        OnPropertyChanged(propertyName);
        if (isRunning)
            MonitorTask(holder, newTask!, callback, propertyName).Forget();
        else
            callback?.Invoke(newTask);
        return true;
    }

    private async Task MonitorTask<TTask>(ITaskNotifier<TTask> holder, TTask task, Action<TTask?>? callback, string? propertyName) where TTask : Task
    {
        // WhenAny ends with the task but doesn't throw its exception. Awaiting the task directly
        // would throw on failure or cancellation and skip the announcement and the callback.
        await Task.WhenAny(task);
        // If the property holds another task by now, that assignment has made its own
        // announcement, and the end of this one changes nothing that can be read there.
        if (ReferenceEquals(holder.Task, task))
            OnPropertyChanged(propertyName);
        callback?.Invoke(task);
    }

    /// <summary>
    /// Lets SetTask and MonitorTask handle both kinds of notifier. They implement it explicitly, so
    /// a notifier offers its task only through the conversion.
    /// </summary>
    protected interface ITaskNotifier<TTask> where TTask : Task
    {
        TTask? Task { get; set; }
    }

    /// <summary>Keeps the task of one property.</summary>
    protected sealed class TaskNotifier : ITaskNotifier<Task>
    {
        private Task? task;

        Task? ITaskNotifier<Task>.Task { get => task; set => task = value; }

        /// <summary>
        /// Lets a property return its notifier field directly as a task. A field that was never
        /// assigned gives null.
        /// </summary>
        public static implicit operator Task?(TaskNotifier? notifier) => notifier?.task;
    }

    protected sealed class TaskNotifier<T> : ITaskNotifier<Task<T>>
    {
        private Task<T>? task;

        Task<T>? ITaskNotifier<Task<T>>.Task { get => task; set => task = value; }

        public static implicit operator Task<T>?(TaskNotifier<T>? notifier) => notifier?.task;
    }
}
