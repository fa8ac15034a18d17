using Velmoor.Game.Levels.Props;
using Velmoor.Game.Levels.Rows;
using Velmoor.Game.Startup;
using Velmoor.Services.Content;

namespace Velmoor.Game.Levels.Modes;

/// <summary>A mode's way out. Its template is loaded while the fight goes on; the portal goes with its area.</summary>
internal sealed class ExitPortal(GameModeBase mode) : IDisposable
{
    private const string ExitPortalAddress = "MapProp_AreaSwitchPortal";

    private ContentLoad? _load;

    /// <summary>A load that has failed is tried again.</summary>
    public void BeginLoadingExitPortal()
    {
        if (_load is { IsDone: false } or { Succeeded: true })
            return;

        _load?.Release();
        _load = HostedServices.Content.Load(ExitPortalAddress);
    }

    /// <param name="next">Where it leads; null leads to the last waystone.</param>
    /// <param name="beforeLeaving">Runs when the player takes it.</param>
    public IEnumerator<Wait> Open(Vector3 position, AreaData? next, bool challengesBoss, Action? beforeLeaving = null)
    {
        BeginLoadingExitPortal();
        while (!_load!.IsDone)
            yield return Wait.Frame;
        if (_load.Result is not Template template)
        {
            Log.Error($"[{mode.GetType().Name}] Could not load exit portal '{ExitPortalAddress}'. The player will remain in the arena.");
            yield break;
        }

        var level = LevelManager.Instance!;
        template.Instantiate(position, parent: level.LevelContainer).Get<MapProp_AreaSwitchPortal>()
            .SetAction(Leave, next is not null, next is null ? null : AreaData.GetTranslatedAreaName(next.Key), challengesBoss);

        void Leave()
        {
            beforeLeaving?.Invoke();
            if (next is not null)
                level.BuildArea(next);
            else
                level.ReturnToLastWaystone();
        }
    }

    public void Dispose() => _load?.Release();
}
