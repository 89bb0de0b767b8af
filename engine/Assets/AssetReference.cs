namespace Nightlore.Engine;

/// <summary>An address written in a template, with the load that was started for it.</summary>
public class AssetReference : ITemplateText
{
    [Authored] private string m_Address = "";

    public AssetReference() { }

    public AssetReference(string address) => m_Address = address;

    /// <summary>The address, or null if the template contains none.</summary>
    public object? RuntimeKey => m_Address.Length == 0 ? null : m_Address;
    public bool IsSet => m_Address.Length > 0;

    /// <summary>The load that <c>LoadAssetAsync</c> has started.</summary>
    public AssetHandle Operation { get; private protected set; }

    public void SetTemplateText(string text) => m_Address = text;

    public override string ToString() => m_Address;
}

public sealed class AssetReference<T> : AssetReference where T : class
{
    public AssetReference() { }

    public AssetReference(string address) : base(address) { }

    /// <summary>Loads the asset, or returns the load that this reference has already started. <see cref="ReleaseAsset"/> releases it.</summary>
    public AssetHandle<T> LoadAssetAsync()
    {
        if (Operation.IsValid && Operation.Status != AssetStatus.Failed)
            return Operation.As<T>();
        var handle = Host.Current.Part<AssetLibrary>().Load<T>(this);
        Operation = handle;
        return handle;
    }

    public void ReleaseAsset()
    {
        Host.Current.Part<AssetLibrary>().Release(Operation);
        Operation = default;
    }
}
