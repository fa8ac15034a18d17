using Velmoor.Game.Levels.Props;
using Velmoor.Game.Levels.Rows;
using Velmoor.Game.Startup;
using Velmoor.Game.Ui;
using Velmoor.Services.Content;

namespace Velmoor.Game.Levels.Modes;

/// <summary>A mode's way out. Its template is loaded while the fight goes on; the portal goes with its area.</summary>
internal sealed class ExitPortal(GameModeBase mode) : IDisposable
{
    private const string ExitPortalAddress = "MapProp_AreaSwitchPortal";
    private const float MostSecondsOfFall = 3f;

    private ContentLoad? _load;

    /// <summary>A load that has failed is tried again.</summary>
    public void BeginLoadingExitPortal()
    {
        if (_load is { IsDone: false } or { Succeeded: true })
            return;

        _load?.Release();
        _load = HostedServices.Content.Load(ExitPortalAddress);
    }

    /// <param name="next">Where it leads. Null leads to the last waystone, as does a place that is closed.</param>
    public IEnumerator<Wait> Open(Vector3 position, AreaData? next, bool challengesBoss)
    {
        BeginLoadingExitPortal();
        while (!_load!.IsDone)
            yield return Wait.Frame;
        if (_load.Result is not Template template)
        {
            Log.Error($"[{mode.GetType().Name}] Could not load exit portal '{ExitPortalAddress}'. The player will remain in the arena.");
            yield break;
        }

        // Whoever stands there and lets go of the stick as the last foe falls doesn't mean the portal.
        for (var latest = Time.Now + MostSecondsOfFall; !QuietMoment.IsPeaceful && Time.Now < latest;)
            yield return Wait.Frame;
        yield return Wait.Frame; // what is said about the fight begins first

        var level = LevelManager.Instance!;
        var name = next is null ? null : AreaData.GetTranslatedAreaName(next.Key);
        var isOpen = false;
        var portal = template.Instantiate(position, parent: level.LevelContainer).Get<MapProp_AreaSwitchPortal>();
        portal.OnStoryProgress.Add(Lead); // the quest may be done with what still lies there
        Lead();

        void Lead()
        {
            var quest = next is null ? null : ClosedPlaces.FindQuestBefore(next.Key, level.CurrentTier);
            isOpen = next is not null && ClosedPlaces.FindReason(next.Key, level.CurrentTier) is null;
            portal.SetAction(Leave, isOpen, name, challengesBoss, quest is null ? null : Translate.T("AreaSwitchPortal_NotYet", name, quest));
        }

        void Leave()
        {
            if (isOpen)
                level.BuildArea(next);
            else
                level.ReturnToLastWaystone();
        }
    }

    public void Dispose() => _load?.Release();
}
