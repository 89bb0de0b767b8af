using Brindle;
using CommunityToolkit.Mvvm.Messaging;
using Duskmere;
using Nightlore.Engine;

namespace Nightlore;

/// <summary>Shows a red dot while a banner has a present to open.</summary>
public sealed class BannerPresents : Component
{
    [Inject] private NetworkCacheTimestampService cachedLists = null!;
    [Inject] private IMessenger messenger = null!;
    [Inject] private AnswerOrder answerOrder = null!;

    protected override void OnEnabled() => cachedLists.AddListener<BannersRequest, BannersResponse>(NetworkCacheUtility.BannersRequest, Look, doRequest: true);

    protected override void OnDisabled() => cachedLists.RemoveListener<BannersRequest, BannersResponse>(NetworkCacheUtility.BannersRequest, Look);

    private void Look(BannersResponse response)
    {
        if (!answerOrder.IsNewest(response, nameof(response.Banners)))
            return;
        var now = CommonUtils.UnixTimeSeconds();
        messenger.ShowDot(NotificationFlags.BannerChests,
            response.Banners?.Exists(x => !string.IsNullOrEmpty(x.FreePackage) && x.FreePackageNextUTX < now) == true);
    }
}
