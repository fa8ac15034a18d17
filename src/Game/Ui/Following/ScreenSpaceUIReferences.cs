using Velmoor.Engine.Drawing;
using Velmoor.Engine.Drawing.Cameras;
using Velmoor.Engine.Ui;

namespace Velmoor.Game.Ui.Following;

/// <summary>Puts every <see cref="ScreenSpaceUIElement"/> over what it follows, once all has moved. It is a part of "GameUi".</summary>
[HookOrder(1000)] // after the camera
public sealed class ScreenSpaceUIReferences : Component
{
    private static readonly Vector2 OutOfSight = new(-10f); // in viewports

    [ThreadStatic] private static ScreenSpaceUIReferences? _instance;

    private readonly List<ScreenSpaceUIElement> _activeElements = [];
    private (View View, Vector2 Size)? _sharedSight; // while all are placed, so that it is computed once

    public static ScreenSpaceUIReferences? Instance => _instance.OrNull();

    /// <summary>Covers the window.</summary>
    public required Box MainCanvas { get; set; }
    public required CanvasGroup LayersGroup { get; set; }
    public List<SceneObject?> UiLayers { get; set; } = [];

    /// <summary>Where rewards fly while no counter has registered.</summary>
    public List<Box> FlyDestinations { get; set; } = [];

    /// <summary>What has taken its place in this frame, and must stay readable.</summary>
    internal List<(ScreenSpaceUIElement Owner, Rect Area)> Words { get; } = [];

    public Camera? MainCam => Camera.Main;

    private (View View, Vector2 Size)? Sight => MainCam is { } camera ? (camera.View, MainCanvas.Size) : null;

    protected override void OnCreated() => _instance = this;

    protected override void OnActivated()
    {
        _instance = this;
        foreach (var element in Scene.FindAll<ScreenSpaceUIElement>())
        {
            element.AttachToConfiguredLayer();
            Register(element);
        }
    }

    protected override void OnLateFrameUpdate()
    {
        if (_instance != this)
            return;

        LayersGroup.Alpha = 1f - Backdrop.Blur; // sharp labels would float loose over a blurred world
        if (LayersGroup.Alpha <= 0f)
            return;

        _sharedSight = Sight;
        Words.Clear();
        for (var turn = 0; turn < ScreenSpaceTurns.Count; turn++)
            PlaceAll(turn);
        _sharedSight = null;
        foreach (var element in _activeElements)
            element.GiveWay(this);
    }

    protected override void OnDeactivated()
    {
        if (_instance == this)
            _instance = null;
    }

    public void Register(ScreenSpaceUIElement element)
    {
        if (element.ListedIn == this)
            return;

        element.ListedIn = this;
        _activeElements.Add(element);
    }

    public void Unregister(ScreenSpaceUIElement element)
    {
        if (_activeElements.Remove(element))
            element.ListedIn = null;
    }

    public SceneObject? GetLayer(int layerIndex)
    {
        var isListed = layerIndex >= 0 && layerIndex < UiLayers.Count;
        if (isListed && UiLayers[layerIndex] is { } layer)
            return layer;

        Log.Error(isListed ? "You need to add layer in screenspace UI references" : $"Screen-space UI layer index {layerIndex} is not configured.");
        return null;
    }

    /// <summary>Puts an element over a point of the world.</summary>
    public void Place(ScreenSpaceUIElement element, Vector3 point)
    {
        if (Locate(point) is { } place)
            element.Transform.LocalPosition = new Vector3(place, 0f);
    }

    /// <summary>Where a point of the world is seen, in units from the middle of the window. Null without a camera.</summary>
    internal Vector2? Locate(Vector3 point)
    {
        if ((_sharedSight ?? Sight) is not var (view, size))
            return null;

        var seen = view.WorldToViewport(point);
        var viewport = seen.Z > 0f ? new Vector2(seen.X, seen.Y) : OutOfSight; // what is behind the camera would be mirrored
        return (viewport - new Vector2(0.5f)) * size;
    }

    private void PlaceAll(int turn)
    {
        for (var i = _activeElements.Count - 1; i >= 0; i--)
        {
            var element = _activeElements[i];
            if (!element.ActiveAndEnabled)
            {
                Unregister(element);
            }
            else if (element.Turn == turn)
            {
                element.RefreshScreenPosition(this);
                if (element.WordsIn(MainCanvas) is { IsEmpty: false } words)
                    Words.Add((element, words));
            }
        }
    }

    internal static SceneObject Add(SceneObject parent)
    {
        var canvas = parent.AddChild("WorldLabels", new Box { CoversWindow = true });
        var layers = canvas.Object.AddChild("Layers", new CanvasGroup());
        var references = new ScreenSpaceUIReferences { MainCanvas = canvas, LayersGroup = layers };
        for (var i = 0; i < ScreenSpaceLayers.Count; i++)
            references.UiLayers.Add(layers.Object.AddChild($"WorldLayer {i}", new Box()).Object);

        return canvas.Object.Add(references).Object;
    }
}
