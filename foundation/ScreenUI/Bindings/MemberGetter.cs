using System.Reflection;

namespace Brindle;

/// <summary>Reads a member of a class. The getter is made into a delegate once, then called like any other method.</summary>
public abstract class MemberGetter
{
    public abstract Type Type { get; }

    /// <param name="known">The value read before, which is returned itself while the member is equal to it.</param>
    public abstract object? Get(object target, object? known);

    public static MemberGetter Of(MethodInfo method)
    {
        var owner = method.DeclaringType!;
        if (method.IsStatic || owner.IsValueType)
            return new InvokedGetter(method);
        var getter = typeof(MemberGetter<,>).MakeGenericType(owner, method.ReturnType);
        return (MemberGetter)Activator.CreateInstance(getter, method.CreateDelegate(typeof(Func<,>).MakeGenericType(owner, method.ReturnType)))!;
    }
}

internal sealed class MemberGetter<TOwner, TValue>(Func<TOwner, TValue> get) : MemberGetter where TOwner : class
{
    public override Type Type => typeof(TValue);

    public override object? Get(object target, object? known)
    {
        var value = get((TOwner)target);
        return typeof(TValue).IsValueType && known is TValue before && EqualityComparer<TValue>.Default.Equals(before, value) ? known : value;
    }
}

/// <summary>For members that can't be called by such a delegate: static members, and those of structures.</summary>
internal sealed class InvokedGetter(MethodInfo method) : MemberGetter
{
    public override Type Type => method.ReturnType;

    public override object? Get(object target, object? known) =>
        method.Invoke(method.IsStatic ? null : target, BindingFlags.DoNotWrapExceptions, null, null, null);
}
