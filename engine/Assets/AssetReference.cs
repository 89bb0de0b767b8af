namespace Nightlore.Engine;

/// <summary>An address written into a template, with the load that was made for it.</summary>
public class AssetReference : ITemplateText
{
    [Authored] private string m_Address = "";

    public AssetReference() { }

    public AssetReference(string address) => m_Address = address;

    /// <summary>The address, or none where nothing was written.</summary>
    public object? RuntimeKey => m_Address.Length == 0 ? null : m_Address;
    public bool IsSet => m_Address.Length > 0;

    /// <summary>The reference's own load.</summary>
    public AssetHandle Operation { get; private protected set; }

    public void SetTemplateText(string text) => m_Address = text;

    public override string ToString() => m_Address;
}

public sealed class AssetReference<T> : AssetReference where T : class
{
    public AssetReference() { }

    public AssetReference(string address) : base(address) { }

    /// <summary>One load at a time, which <see cref="ReleaseAsset"/> gives back.</summary>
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
