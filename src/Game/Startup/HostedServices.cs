using Velmoor.Game.Save;
using Velmoor.Game.Shop.Shows;
using Velmoor.Services;
using Velmoor.Services.Accounts;
using Velmoor.Services.Ads;
using Velmoor.Services.Content;
using Velmoor.Services.Database;
using Velmoor.Services.Embedded;
using Velmoor.Services.Notifications;
using Velmoor.Services.Reports;
using Velmoor.Services.ServerTime;

namespace Velmoor.Game.Startup;

/// <summary>The services of the running game. They are there from the first use on, and end with the game.</summary>
public static class HostedServices
{
    [ThreadStatic] private static ServiceHost? _host;

    /// <summary>All of it, for the start-up, and for tests that let something go wrong.</summary>
    public static ServiceHost Host => _host ?? Connect(new ServiceSettings());

    public static IRealtimeDatabase Database => Host.Database;
    public static IAccounts Accounts => Host.Accounts;
    public static IRewardedAds Ads => Host.Ads;
    public static IAnalytics Analytics => Host.Analytics;
    public static ICrashReporter Crashes => Host.Crashes;
    public static INotifications Notifications => Host.Notifications;
    public static IContentDelivery Content => Host.Content;
    public static IServerTime ServerTime => Host.ServerTime;
    public static SocialNetwork Social => Host.Social;

    /// <summary>Chooses who answers, before the first use. Without this call everything is answered inside the game.</summary>
    /// <param name="time">The game's own clock, unless a window draws it in real time.</param>
    /// <param name="server">One that several games of this process share.</param>
    public static ServiceHost Connect(ServiceSettings settings, TimeProvider? time = null, EmbeddedServer? server = null)
    {
        if (_host is not null)
            throw new InvalidOperationException("The game's services are in use already");

        var game = GameHost.Current;
        _host = game.Own(new ServiceHost(settings, time ?? game.Clock, game.Options.DataFolder, text => Log.Warning(text), server));
        _host.Content.Find = Template.Find;
        _host.Ads.Presenter = _ => ClipView.ShowAsync();
        _host.Database.OnWriteRefused += static () => MainThreadQueue.Post(AccountSessionManager.Suspect);
        return _host;
    }
}
