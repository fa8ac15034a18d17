using System.Diagnostics.CodeAnalysis;
using Velmoor.Engine.Input;
using Velmoor.Engine.Sound;
using Velmoor.Engine.Tweens;
using Velmoor.Engine.Ui;

namespace Velmoor.Game.Ui;

/// <summary>
/// The frame that every screen goes through: numbered layers, the popups and views that are open on them, the way back,
/// and the black screen over waits for the outside world.
/// </summary>
/// <remarks>
/// <see cref="PopupUI"/> makes a popup from its template and destroys it when it closes. <see cref="QueueEnablingUI"/>
/// shows a view that stays in the scene. The back key closes the popup that was opened last, whatever its layer, then views.
/// </remarks>
public sealed class UIController : Singleton
{
    private const float FadeSeconds = 0.25f;
    private const float CloseGuardSeconds = 0.15f; // two taps in a row close one thing

    [ThreadStatic] private static HashSet<EngineObject>? _blockers;
    [ThreadStatic] private static Dictionary<string, List<SceneObject>>? _uiDictionary;

    private readonly List<OpenPopup> _popups = []; // the last is on top
    private readonly List<SceneObject> _views = [];
    private Component? _speaker;
    private bool _hasCleared; // the stage, for the speaker
    private float _nextCloseAt;
    private SceneObject? _uncovered; // by a popup that was seen to leave
    private int _covers;

    /// <summary>What a step back closes: the popup that was opened last, else the view.</summary>
    private SceneObject? Top
    {
        get
        {
            Prune();
            return _popups.Count > 0 ? _popups[^1].Popup : _views.LastOrDefault();
        }
    }

    /// <summary>Hears the name of a popup that has opened or a view that was shown.</summary>
    [field: ThreadStatic]
    public static event Action<string>? OnOpenUI;

    /// <summary>Comes just before a popup is destroyed or a view switched off.</summary>
    [field: ThreadStatic]
    public static event Action<SceneObject, UICloseSource>? OnUIClosing;

    /// <summary>Comes after something was closed.</summary>
    [field: ThreadStatic]
    public static event Action? OnPressBack;

    /// <summary>By their number; a later layer lies above.</summary>
    public List<CanvasGroup> Layers { get; set; } = [];

    /// <summary>They lie below the lowest layer, and fade with it.</summary>
    public required CanvasGroup WorldLabels { get; set; }

    /// <summary>What comes unasked and goes by itself, above all screens. It steps back only for whoever speaks.</summary>
    public required IReadOnlyList<CanvasGroup> Passing { get; set; }

    public required SceneObject GeneralBlackScreen { get; set; }
    public DebugOverlay? DebugOverlay { get; set; }

    public static bool IsInitialized => Current is not null;

    /// <summary>Somebody speaks, and all but their words steps back. A reward that comes into a talk is taken first.</summary>
    internal static bool IsStageGiven => Current?._speaker is not null && !CoverView.IsAnyOpen;

    internal static bool IsScreenCovered => Current?.GeneralBlackScreen.Active == true;

    private static UIController? Current => Newest<UIController>();

    internal static UIController? Instance
    {
        get
        {
            if (!IsInitialized)
                Log.Error("UIReferences instance is null.");
            return Current;
        }
    }

    /// <summary>The object of a layer, for what is neither popup nor view.</summary>
    public static SceneObject? GetRectTransformWithLayer(int layer)
    {
        if (!IsInitialized)
            return null;
        if (layer >= 0 && layer < Current!.Layers.Count)
            return Current.Layers[layer].Object;
        Log.Error($"Invalid layer index: {layer}");
        return null;
    }

    /// <summary>Opens a popup. Ask <see cref="IsShowing"/> first where a second copy would be wrong.</summary>
    /// <param name="fadeOtherUIs">Hides the layers below while it is open.</param>
    public static SceneObject? PopupUI(Template template, int layer, bool fadeOtherUIs = false)
    {
        if (Instance is not { } controller)
            return null;
        controller.Prune();
        if (controller._popups.Count == 0)
            UICleanup.FlushBeforePopup();

        var popup = template.Instantiate(GetRectTransformWithLayer(layer));
        if (!popup.Active) // it refused while it woke
        {
            popup.Destroy();
            return null;
        }

        controller._popups.Add(new OpenPopup(popup, layer, fadeOtherUIs));
        controller.RefreshFades();
        UICleanup.StampInteraction();
        OnOpenUI?.Invoke(popup.Name);
        return popup;
    }

    /// <summary>Opens a popup on its layer, or higher where the thing that asks for it would hide it there.</summary>
    public static SceneObject? PopupOver(SceneObject? opener, Template template, int layer) =>
        PopupUI(template, opener is null ? layer : Math.Max(layer, Instance?.Layers.FindIndex(group => opener.IsWithin(group.Object)) ?? 0));

    /// <summary>Opens a popup on its layer, or higher where one that is open would hide it.</summary>
    public static SceneObject? PopupOverAll(Template template, int layer, bool fadeOtherUIs = false) =>
        PopupUI(template, HasOpenPopup() ? Math.Max(layer, Current!._popups.Max(static open => open.Layer)) : layer, fadeOtherUIs);

    public static void AddUIToDictionary(string tag, SceneObject thing)
    {
        if (!(_uiDictionary ??= []).TryGetValue(tag, out var group))
            _uiDictionary[tag] = group = [];
        if (!group.Contains(thing))
            group.Add(thing);
    }

    /// <summary>Shows or hides all that carries a <see cref="UITag"/> of this name.</summary>
    public static void SetUIVisibility(string tag, bool visible)
    {
        if (_uiDictionary?.GetValueOrDefault(tag) is not { } group)
            return;
        group.RemoveAll(static thing => !thing.Exists());
        foreach (var thing in group.ToArray()) // what wakes may join the group
            thing.Active = visible;
    }

    public static void PushDebugOverlayMessage(string category, string reason, string? callerStack = null) =>
        Current?.DebugOverlay?.Push(category, reason, callerStack);

    /// <summary>Shows a view that waits in the scene.</summary>
    public static void QueueEnablingUI(SceneObject view)
    {
        if (Instance is not { } controller)
            return;
        controller.Prune();
        if (controller._views.Contains(view))
        {
            Log.Error($"UIReferences QueueEnablingUI already contains {view.Name}");
            return;
        }

        controller._views.Add(view);
        view.Active = true;
        OnOpenUI?.Invoke(view.Name);
    }

    /// <summary>Goes one step back, unless a blocker, a guard in the popup or a close a moment ago is against it.</summary>
    public static void PressBack(UICleanupPolicy policy = UICleanupPolicy.None)
    {
        if (Instance is { } controller && controller.CanGoBackFrom(controller.Top) && controller.PassesCloseGuard())
            controller.Close(controller.Top, UICloseSource.BackNavigation, policy);
    }

    /// <summary>Closes a popup or view wherever it stands; blockers and guards are for the way back only.</summary>
    /// <param name="policy">Left out, the popup's own.</param>
    /// <returns>False when it is not open, or another closed a moment ago.</returns>
    public static bool CloseUI(SceneObject? target, UICleanupPolicy? policy = null) => CloseUI(target, policy, isGuarded: true);

    /// <summary>Closes it even if another has closed a moment ago.</summary>
    public static void CloseUIImmediately(SceneObject? target) => CloseUI(target, policy: null, isGuarded: false);

    /// <summary>The same with another clean-up than the popup's own.</summary>
    /// <returns>False when it is not open.</returns>
    public static bool TryCloseUIImmediately(SceneObject? target, UICleanupPolicy policy) => CloseUI(target, policy, isGuarded: false);

    /// <summary>Keeps the player from going back until it is lifted or the blocker is destroyed.</summary>
    public static void SetBackNavigationBlocked(EngineObject blocker, bool blocked)
    {
        if (blocked)
            (_blockers ??= []).Add(blocker);
        else
            _blockers?.Remove(blocker);
    }

    public static bool IsShowing(string name) => GetShowingUI(name) is not null;

    /// <summary>An open view by its name, or an open popup by that of its template.</summary>
    public static SceneObject? GetShowingUI(string name)
    {
        if (Instance is not { } controller)
            return null;
        controller.Prune();
        for (var i = controller._views.Count - 1; i >= 0; i--)
        {
            if (controller._views[i].Name == name)
                return controller._views[i];
        }

        for (var i = controller._popups.Count - 1; i >= 0; i--)
        {
            if (controller._popups[i].Popup.Template?.Name == name)
                return controller._popups[i].Popup;
        }

        return null;
    }

    public static bool HasOpenPopup()
    {
        if (!IsInitialized)
            return false;
        Current!.Prune();
        return Current._popups.Count > 0;
    }

    public static bool HasOpenUI() => HasOpenPopup() || (IsInitialized && Current!._views.Count > 0);

    /// <summary>All that lies below the layer of dialogues steps back while somebody speaks.</summary>
    public static void GiveStage(Component speaker) => Current?._speaker = speaker;

    /// <summary>It comes back as it was.</summary>
    public static void TakeStageBack(Component speaker)
    {
        if (Current is { } controller && controller._speaker == speaker)
            controller._speaker = null;
    }

    /// <summary>Whether a popup lies over something, which then can't be seen or touched.</summary>
    public static bool IsCoveredByOpenPopup(SceneObject? target)
    {
        if (target is null || !HasOpenPopup())
            return false;
        var layer = Current!.Layers.FindIndex(layer => target.IsWithin(layer.Object));
        return layer < 0 || Current._popups.Exists(open => open.Layer >= layer && open.Popup.ActiveInHierarchy && !target.IsWithin(open.Popup));
    }

    /// <summary>Removes all that has opened or come up over the game. Nobody is asked, and nobody hears of it.</summary>
    internal static void RemoveScreens(SceneObject? except)
    {
        if (Current is not { } controller)
            return;

        foreach (var thing in controller.Layers.Skip(UILayers.Screens).SelectMany(static layer => layer.Object.Children).ToList())
        {
            if (thing != except)
                thing.DestroyNow();
        }

        controller.Prune();
    }

    /// <summary>
    /// Covers everything while the game waits for the outside world. Who shows it hides it on every way out; it goes with
    /// the last who waits.
    /// </summary>
    public static void ShowGeneralBlackScreen(bool show)
    {
        if (Current is not { } controller)
            return;
        controller._covers = Math.Max(0, controller._covers + (show ? 1 : -1));
        controller.GeneralBlackScreen.Active = controller._covers > 0;
        if (show)
            UICleanup.FlushPendingCloseCleanup();
    }

    /// <summary>Where rewards are shown: over the popup that was opened last.</summary>
    internal static SceneObject? GetItemViewLayer() => GetRectTransformWithLayer(HasOpenPopup() ? Current!._popups[^1].Layer : UILayers.Details);

    /// <summary>Whether it is what a step back would close.</summary>
    internal static bool IsOnTop(SceneObject screen) => Current?.Top == screen;

    protected override void OnFrameUpdate()
    {
        if (_hasCleared != IsStageGiven)
            RefreshFades();
        if (Controls.WasReleased(Key.Escape) && !GeneralBlackScreen.Active) // nobody closes what they can't see
            GoBackInSight();
    }

    protected override void OnDeactivated()
    {
        _views.Clear();
        _popups.Clear();
        _blockers?.Clear();
        UIPauseManager.ClearAllPauses();
    }

    private static bool CloseUI(SceneObject? target, UICleanupPolicy? policy, bool isGuarded)
    {
        if (target is null || !IsInitialized)
            return false;
        Current!.Prune();
        if ((!Current.IsPopup(target) && !Current._views.Contains(target)) || (isGuarded && !Current.PassesCloseGuard()))
            return false;
        policy ??= target.Find<PopUpView>()?.ResolveCleanupPolicyOnClose();
        Current.Close(target, UICloseSource.Direct, policy ?? UICleanupPolicy.None);
        return true;
    }

    private static void RaiseClosing(SceneObject target, UICloseSource source) => OnUIClosing.InvokeEach(
        listener => listener(target, source),
        (_, failure) => Log.Warning($"[UIController] OnUIClosing listener failed. target={target.Name}, source={source}, error={failure.Message}"));

    /// <summary>A step back by the player, who sees the popup leave as by its own close button.</summary>
    private void GoBackInSight()
    {
        var top = Top;
        var view = IsPopup(top) ? top!.Find<PopUpView>() : null;
        var isTooSoon = Time.UnscaledNow < _nextCloseAt && top != _uncovered; // nobody closes what has only just come up
        if (view is { IsClosing: true } || !CanGoBackFrom(top) || isTooSoon)
            return;

        _nextCloseAt = 0f; // or the close guard would refuse this one when its animation is over
        Audio.Play("interface/Close");
        if (view is null)
            PressBack();
        else
            view.CloseView();
    }

    private bool CanGoBackFrom([NotNullWhen(true)] SceneObject? top)
    {
        _blockers?.RemoveWhere(static blocker => !blocker.Exists());
        if (top is null || _blockers is { Count: > 0 })
            return false;
        var guards = IsPopup(top) ? top.FindAllInChildren<IUIBackNavigationGuard>(includeInactive: true) : [];
        return guards.TrueForAll(static guard => guard.CanCloseWithBackNavigation());
    }

    private bool IsPopup(SceneObject? thing) => _popups.Exists(open => open.Popup == thing);

    private bool PassesCloseGuard()
    {
        if (Time.UnscaledNow < _nextCloseAt)
            return false;
        _nextCloseAt = Time.UnscaledNow + CloseGuardSeconds;
        return true;
    }

    private void Close(SceneObject target, UICloseSource source, UICleanupPolicy policy)
    {
        // Off the lists before anybody hears of it: listeners open and close others.
        var wasPopup = _popups.RemoveAll(open => open.Popup == target) > 0;
        if (!wasPopup)
            _views.Remove(target);
        _uncovered = target.Find<PopUpView>() is { IsClosing: true } ? Top : null;
        RaiseClosing(target, source);
        if (wasPopup)
            target.Destroy();
        else
            target.Active = false;

        RefreshFades();
        UICleanup.StampInteraction();
        if (policy == UICleanupPolicy.Heavy)
            UICleanup.MarkCloseCleanupPending(policy);
        OnPressBack?.Invoke();
    }

    /// <summary>Forgets what others have destroyed or switched off.</summary>
    private void Prune()
    {
        var gone = _views.RemoveAll(static view => !view.Exists() || !view.Active)
            + _popups.RemoveAll(static open => !open.Popup.Exists() || !open.Popup.Active);
        if (gone > 0)
            RefreshFades();
    }

    private void RefreshFades()
    {
        _hasCleared = IsStageGiven;
        var stage = _hasCleared ? UILayers.Prompts : 0;
        var fadedBelow = _popups.Where(static open => open.FadesOthers).Select(static open => open.Layer).Append(stage).Max();
        Fade(WorldLabels, isShown: fadedBelow == 0);
        foreach (var group in Passing)
            Fade(group, isShown: !_hasCleared);
        for (var layer = 0; layer < Layers.Count; layer++)
            Fade(Layers[layer], isShown: layer >= fadedBelow);

        static void Fade(CanvasGroup group, bool isShown)
        {
            Tween.KillAll(group);
            Tween.To(() => group.Alpha, alpha => group.Alpha = alpha, isShown ? 1f : 0f, FadeSeconds).On(group).Unscaled();
        }
    }

    private readonly record struct OpenPopup(SceneObject Popup, int Layer, bool FadesOthers);
}
