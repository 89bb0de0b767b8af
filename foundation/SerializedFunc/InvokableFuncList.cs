using System.Reflection;

namespace Brindle;

/// <summary>The calls of one event: the stored one, and the one that code added. Only one of them runs.</summary>
public sealed class InvokableFuncList<TResult>
{
    private BaseInvokableFunc<TResult>? m_PersistentCalls;
    private BaseInvokableFunc<TResult>? m_RuntimeCalls;

    public int Count => (m_PersistentCalls is null ? 0 : 1) + (m_RuntimeCalls is null ? 0 : 1);

    public void AddPersistentInvokableCall(BaseInvokableFunc<TResult> call) => m_PersistentCalls = call;

    /// <summary>Replaces an earlier listener.</summary>
    public void AddListener(BaseInvokableFunc<TResult> call) => m_RuntimeCalls = call;

    public void RemoveListener(object? targetObj, MethodInfo method)
    {
        if (m_RuntimeCalls?.Find(targetObj, method) == true)
            m_RuntimeCalls = null;
    }

    /// <summary>Removes the listener; the stored call stays.</summary>
    public void Clear() => m_RuntimeCalls = null;

    public void ClearPersistent() => m_PersistentCalls = null;

    /// <summary>Returns the listener, or the stored call if there is no listener.</summary>
    public BaseInvokableFunc<TResult>? PrepareInvoke() => m_RuntimeCalls ?? m_PersistentCalls;
}
