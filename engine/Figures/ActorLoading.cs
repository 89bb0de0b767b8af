namespace Nightlore.Engine;

/// <summary>Loads the actor of an address for a pose. The former actor is shown until the new one is loaded.</summary>
internal sealed class ActorLoading(Component owner, ActorPose pose)
{
    private AssetHandle<Actor> handle;

    public string? Address { get; private set; }
    public bool IsLoading { get; private set; }

    public void Load(string? address)
    {
        if (Address == address)
            return;
        Address = address;
        if (string.IsNullOrEmpty(address))
        {
            (pose.Actor, IsLoading) = (null, false);
            Release();
            return;
        }

        IsLoading = true;
        owner.Host.Part<AssetLibrary>().Load<Actor>(address).WhenDone(loaded =>
        {
            if (Address == address)
                IsLoading = false;
            if (owner.IsDestroyed || Address != address || loaded.Status != AssetStatus.Succeeded)
            {
                owner.Host.Part<AssetLibrary>().Release(loaded);
                return;
            }
            pose.Actor = loaded.Result;
            Release();
            handle = loaded;
        });
    }

    public void Release()
    {
        owner.Host.Part<AssetLibrary>().Release(handle);
        handle = default;
    }
}
