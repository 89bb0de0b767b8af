using SmartFormat.Core.Extensions;

namespace Nightlore.Engine;

/// <summary>A named value of a text.</summary>
public interface IVariable
{
    object? GetSourceValue(ISelectorInfo selector);
}

/// <summary>A variable that reports changes of its value, so that texts with it are built again.</summary>
public interface IVariableValueChanged : IVariable
{
    event Action<IVariable>? ValueChanged;
}

/// <summary>Values by name, that a text reaches as `{group.name}`.</summary>
public interface IVariableGroup
{
    bool TryGetValue(string name, out IVariable? value);
}

public class Variable<T>(T value) : IVariableValueChanged
{
    [Authored] private T value = value;

    public event Action<IVariable>? ValueChanged;

    public T Value
    {
        get => value;
        set
        {
            if (EqualityComparer<T>.Default.Equals(this.value, value))
                return;
            this.value = value;
            ValueChanged?.Invoke(this);
        }
    }

    public object? GetSourceValue(ISelectorInfo selector) => value;

    public override string ToString() => value?.ToString() ?? "";
}

public sealed class LongVariable(long value) : Variable<long>(value)
{
    public LongVariable() : this(0) { }
}

public sealed class IntVariable(int value) : Variable<int>(value)
{
    public IntVariable() : this(0) { }
}

public sealed class FloatVariable(float value) : Variable<float>(value)
{
    public FloatVariable() : this(0) { }
}

public sealed class DoubleVariable(double value) : Variable<double>(value)
{
    public DoubleVariable() : this(0) { }
}

public sealed class StringVariable(string? value) : Variable<string?>(value)
{
    public StringVariable() : this("") { }
}

public sealed class BoolVariable(bool value) : Variable<bool>(value)
{
    public BoolVariable() : this(false) { }
}

public sealed class ObjectVariable(EngineObject? value) : Variable<EngineObject?>(value)
{
    public ObjectVariable() : this(null) { }
}

/// <summary>Variables that several texts share.</summary>
public sealed class VariablesGroupAsset : DataAsset, IVariableGroup
{
    public Dictionary<string, IVariable> Variables { get; } = [];

    public bool TryGetValue(string name, out IVariable? value) => Variables.TryGetValue(name, out value);
}

/// <summary>Puts a shared group into one text.</summary>
public sealed class NestedVariablesGroup : IVariable, IVariableGroup
{
    public VariablesGroupAsset? Value { get; set; }

    public object? GetSourceValue(ISelectorInfo selector) => this;

    public bool TryGetValue(string name, out IVariable? value)
    {
        value = null;
        return Value?.TryGetValue(name, out value) ?? false;
    }
}
