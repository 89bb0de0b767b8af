using System.Collections;

namespace Nightlore;

public static class CommandAssets
{
    /// <summary>Loads what a command needs. Most of it was there before the story began; a jump or a tutorial may lead elsewhere.</summary>
    public static IEnumerator LoadMissing(this IStoryCommandAssetProvider loader, DialogueCommand command, DialogueScriptPresenterBase presenter)
    {
        var lists = presenter.Host.Lists;
        var assets = lists.Take<AssetInfo>();
        try
        {
            loader.CollectAsset(presenter.Resources, presenter.CurrentNodeName ?? "", command, assets);
            yield return presenter.LoadMissingAssetAssetsRoutine(assets, showIndicator: true, debugDelay: 0);
        }
        finally
        {
            lists.Give(assets);
        }
    }
}
