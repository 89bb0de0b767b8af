using Nightlore.Engine;
using SmartFormat.Core.Extensions;

namespace Brindle;

/// <summary>A variable of a localized text that follows one property of a view model.</summary>
public abstract class BindingLocalizeVariable<T> : IBindingLocalizeVariable, IVariableValueChanged
{
    [Authored] private PropertyBindingReference<T> m_Binding = new();
    [Authored] private T m_InitialValue = default!;
    private T? value;
    private bool m_IsActive;

    public event Action<IVariable>? ValueChanged;

    public PropertyBindingReference<T> Binding { get => m_Binding; set => m_Binding = value; }
    public T InitialValue => m_InitialValue;
    public IBindingReference BindingObserver => m_Binding;

    /// <summary>Shown until the property has a value.</summary>
    protected virtual T? InitialValueSafe => m_InitialValue;

    public T? Value
    {
        get => value;
        set
        {
            if (EqualityComparer<T?>.Default.Equals(this.value, value))
                return;
            this.value = value;
            ValueChanged?.Invoke(this);
        }
    }

    public virtual object? GetSourceValue(ISelectorInfo selector) => value;

    public void AwakeIfNeeded(LocalizeTextEvent component)
    {
        if (m_IsActive)
            return;
        m_IsActive = true;
        Value = InitialValueSafe;
    }

    public virtual void Bind(LocalizeTextEvent component) => m_Binding.Bind(component, OnBindValueChanged);

    public void UnBind() => m_Binding.Unbind(OnBindValueChanged);

    public virtual void OnDestroy()
    {
        m_IsActive = false;
        UnBind();
    }

    public override string ToString() => value?.ToString() ?? "";

    protected virtual void OnBindValueChanged(T? changedValue) => Value = changedValue;
}

public sealed class BoolBindingVariable : BindingLocalizeVariable<bool>;

public sealed class SByteBindingVariable : BindingLocalizeVariable<sbyte>;

public sealed class ByteBindingVariable : BindingLocalizeVariable<byte>;

public sealed class ShortBindingVariable : BindingLocalizeVariable<short>;

public sealed class UShortBindingVariable : BindingLocalizeVariable<ushort>;

public sealed class IntBindingVariable : BindingLocalizeVariable<int>;

public sealed class UIntBindingVariable : BindingLocalizeVariable<uint>;

public sealed class LongBindingVariable : BindingLocalizeVariable<long>;

public sealed class ULongBindingVariable : BindingLocalizeVariable<ulong>;

public sealed class FloatBindingVariable : BindingLocalizeVariable<float>;

public sealed class DoubleBindingVariable : BindingLocalizeVariable<double>;

public sealed class ObjectBindingVariable : BindingLocalizeVariable<EngineObject>;

public sealed class TimeSpanBindingVariable : BindingLocalizeVariable<TimeSpan>;

/// <summary>Shows the initial text when the text from the view model is empty.</summary>
public sealed class StringBindingVariable : BindingLocalizeVariable<string>
{
    protected override string InitialValueSafe => InitialValue ?? "";

    protected override void OnBindValueChanged(string? changedValue) => Value = string.IsNullOrEmpty(changedValue) ? InitialValueSafe : changedValue;
}

/// <summary>Marks a text that names a string table, for editors.</summary>
[AttributeUsage(AttributeTargets.Field)]
public sealed class StringTableDropdownAttribute : Attribute;

public sealed class VariableNameValuePair
{
    [Authored] public string name = "";
    [Authored] public LocalizationKeyBindingVariable variable = new();

    public override string ToString() => $"{name} - {variable?.GetType().Name}";
}
