using Velmoor.Engine.Scenes;
using Velmoor.Engine.Timing;

namespace Velmoor.Engine.Animation;

/// <summary>
/// Plays the states of a controller on the <see cref="Rig"/> of its object or, where there is none, on the object and
/// its children by their names. Rules may hang on its times: they are the same whether somebody looks or not.
/// </summary>
/// <remarks>
/// It moves on after all <c>OnFrameUpdate</c>, which read its last result. What a call such as <see cref="Play"/> asks
/// for shows from the next evaluation on, at its very start, also while the game is paused. Unknown parameters are
/// ignored, because code sets the same ones on everybody. When its object leaves play it forgets what it was doing.
/// </remarks>
public sealed class Animator : Component
{
    private AnimatorController? _controller;
    private LayerPlay[] _layers = [];
    private float[] _parameters = [];
    private Rig? _rig;
    private MovedObjects? _objects;
    private bool _isBound;

    public AnimatorController? Controller
    {
        get => _controller;
        set
        {
            if (_controller == value)
                return;
            _controller = value;
            Rebind();
        }
    }

    /// <summary>Makes everything faster or slower; 0 stops it.</summary>
    public float Speed { get; set; } = 1f;

    /// <summary>Goes on where it was when its object comes back into play.</summary>
    public bool KeepsStateWhenInactive { get; set; }

    /// <summary>Goes on while the game is paused.</summary>
    public bool IsUnscaled { get; set; }

    public int LayerCount => _layers.Length;

    internal int Place { get; set; } = -1;

    /// <summary>Where "x" and "y" stand, by which clips are mixed.</summary>
    private Vector2 MixPlace => new(_controller!.X < 0 ? 0f : _parameters[_controller.X], _controller.Y < 0 ? 0f : _parameters[_controller.Y]);

    /// <summary>The state the layer is in. While it blends into another one this is the one it leaves.</summary>
    public AnimatorStateInfo CurrentState(int layer = 0) => IsLayer(layer) ? _layers[layer].Current : default;

    /// <summary>The state the layer blends into. Outside a transition it has no name.</summary>
    public AnimatorStateInfo NextState(int layer = 0) => IsLayer(layer) ? _layers[layer].Next : default;

    public bool IsInTransition(int layer = 0) => IsLayer(layer) && _layers[layer].IsInTransition;

    /// <summary>A call has asked for this state since the last evaluation: what is told about it still belongs to the play before.</summary>
    public bool IsAboutToPlay(string state, int layer = 0) => IsLayer(layer) && _layers[layer].IsRequested(_controller!.Layers[layer].Find(state));

    public bool HasState(string state, int layer = 0) => IsLayer(layer) && _controller!.Layers[layer].Find(state) is not null;

    /// <summary>The layer of this name, or -1.</summary>
    public int LayerIndex(string name)
    {
        for (var i = 0; i < _controller?.Layers.Length; i++)
        {
            if (_controller.Layers[i].Name == name)
                return i;
        }

        return -1;
    }

    /// <summary>How much normalized time of a state passes in a second just now.</summary>
    public float SpeedOf(AnimatorStateInfo state) => state.State is { } known ? Speed * SpeedOf(known) : 0f;

    public float LayerWeight(int layer) => IsLayer(layer) ? _layers[layer].Weight : 0f;

    public void SetLayerWeight(int layer, float weight)
    {
        if (IsLayer(layer))
            _layers[layer].Weight = Math.Clamp(weight, 0f, 1f);
    }

    /// <summary>Switches to a state at once, and starts it again if it runs already.</summary>
    /// <param name="at">The normalized time at which it starts.</param>
    public void Play(string state, int layer = 0, float at = 0f) => Request(state, layer, at, fade: 0f, isCut: true);

    /// <summary>Blends into a state.</summary>
    /// <param name="share">How long that takes, as a share of the state's own length.</param>
    public void CrossFade(string state, float share, int layer = 0, float at = 0f)
    {
        if (FindState(state, layer) is { } found)
            _layers[layer].Request(found, at, share * LengthOf(found), isCut: false);
    }

    /// <summary>Blends into a state within some seconds.</summary>
    public void CrossFadeInSeconds(string state, float seconds, int layer = 0, float at = 0f) =>
        Request(state, layer, at, seconds, isCut: false);

    /// <summary>Blends into the state of this name on whichever layer has it, unless the trigger is reset before.</summary>
    public void SetTrigger(string state)
    {
        if (FindLayer(state) is var layer and >= 0)
            Request(state, layer, at: 0f, fade: 0.1f, isCut: false);
    }

    public void ResetTrigger(string state)
    {
        if (FindLayer(state) is var layer and >= 0)
            _layers[layer].CancelRequest(_controller!.Layers[layer].Find(state)!);
    }

    public bool HasFloat(int parameter) => _controller?.IndexOf(parameter) >= 0;

    public float GetFloat(int parameter) => _controller?.IndexOf(parameter) is { } index and >= 0 ? _parameters[index] : 0f;
    public float GetFloat(string parameter) => GetFloat(AnimatorParameter.HashOf(parameter));

    /// <param name="parameter">The hash of its name, see <see cref="AnimatorParameter.HashOf"/>.</param>
    public void SetFloat(int parameter, float value)
    {
        if (_controller?.IndexOf(parameter) is { } index and >= 0)
            _parameters[index] = value;
    }

    public void SetFloat(string parameter, float value) => SetFloat(AnimatorParameter.HashOf(parameter), value);

    /// <summary>Moves a parameter toward a value; after the damp time about two thirds of the way are done.</summary>
    public void SetFloat(int parameter, float value, float dampSeconds, float passedSeconds)
    {
        if (dampSeconds > 0f)
            value = float.Lerp(value, GetFloat(parameter), MathF.Exp(-passedSeconds / dampSeconds));
        SetFloat(parameter, value);
    }

    /// <summary>Moves on by hand, for previews: takes up what was asked for, then lets the seconds pass.</summary>
    public void Advance(float seconds)
    {
        foreach (var layer in _layers)
            layer.StartRequested();
        foreach (var layer in _layers)
            layer.Advance(this, seconds * Speed, seconds * MathF.Abs(Speed));
        Show();
    }

    /// <summary>Starts afresh: every layer in its default state, parameters at their start, moved things looked up again.</summary>
    public void Rebind()
    {
        _layers = _controller?.Layers.Select(layer => new LayerPlay(layer)).ToArray() ?? [];
        _parameters = _controller?.Parameters.Select(parameter => parameter.Start).ToArray() ?? [];
        if (_isBound)
            Bind();
    }

    protected override void OnCreated()
    {
        _isBound = true;
        Bind();
    }

    protected override void OnActivated() => AnimatorRunner.Current.Add(this);

    protected override void OnDeactivated()
    {
        AnimatorRunner.Current.Remove(this);
        if (KeepsStateWhenInactive || Object.ActiveInHierarchy)
            return;
        foreach (var layer in _layers)
            layer.Reset();
        for (var i = 0; i < _parameters.Length; i++)
            _parameters[i] = _controller!.Parameters[i].Start;
        Show();
    }

    internal void Step()
    {
        var seconds = (IsUnscaled ? Time.UnscaledDelta : Time.Delta) * Speed;
        var isStill = true;
        for (var i = 0; i < _layers.Length; i++)
        {
            var layer = _layers[i];
            if (layer.IsStill)
                continue;
            isStill = false;
            if (!layer.StartRequested())
                layer.Advance(this, seconds, MathF.Abs(seconds));
        }

        if (!isStill)
            Show();
    }

    /// <summary>How much normalized time passes in a second.</summary>
    internal float SpeedOf(AnimatorState state)
    {
        if (state.IsEmpty)
            return 1f;
        var speed = state.SpeedParameter < 0 ? 1f : _parameters[state.SpeedParameter];
        return speed / LengthOf(state);
    }

    /// <summary>The clip that counts most just now.</summary>
    internal Clip MainClipOf(AnimatorState state)
    {
        Span<float> weights = stackalloc float[state.Moves.Length];
        state.Weigh(MixPlace, weights);
        var main = 0;
        for (var i = 1; i < weights.Length; i++)
        {
            if (weights[i] > weights[main])
                main = i;
        }

        return state.Moves[main].Clip;
    }

    internal void CallMethod(string name)
    {
        if (this.Exists())
            MethodsByName.Call(Object, name);
    }

    /// <summary>Works out the pose of this moment. The rig asks when somebody looks at its bones.</summary>
    internal void Pose(Skeleton skeleton, Span<BonePose> poses)
    {
        poses.Fill(BonePose.Rest);
        if (_controller is null)
            return;

        var map = _controller.MapTo(skeleton);
        Span<BonePose> mixed = stackalloc BonePose[poses.Length];
        Span<BonePose> scratch = stackalloc BonePose[poses.Length];
        for (var i = 0; i < _layers.Length; i++)
        {
            var layer = _layers[i];
            if (!layer.IsSeen)
                continue;
            layer.Pose(this, map, poses, mixed, scratch);
            var moved = map.MovedBy(i);
            for (var bone = 0; bone < poses.Length; bone++)
            {
                if (moved is null || moved[bone])
                    poses[bone] = layer.Weight >= 1f ? mixed[bone] : BonePose.Lerp(poses[bone], mixed[bone], layer.Weight);
            }
        }
    }

    internal void PoseState(AnimatorState state, float time, BoneMap map, Span<BonePose> pose)
    {
        pose.Fill(BonePose.Rest);
        Span<float> weights = stackalloc float[state.Moves.Length];
        state.Weigh(MixPlace, weights);
        for (var i = 0; i < weights.Length; i++)
        {
            if (weights[i] > 0f)
                state.Moves[i].Clip.AddTo(pose, map.BonesOf(state.Moves[i]), time, weights[i]);
        }

        foreach (ref var bone in pose)
            bone.Turn = Quaternion.Normalize(bone.Turn);
    }

    private float LengthOf(AnimatorState state)
    {
        if (state.Seconds is { } seconds)
            return seconds;
        if (state.Moves.Length == 1)
            return state.Moves[0].Clip.Seconds;

        Span<float> weights = stackalloc float[state.Moves.Length];
        state.Weigh(MixPlace, weights);
        var length = 0f;
        for (var i = 0; i < weights.Length; i++)
            length += weights[i] * state.Moves[i].Clip.Seconds;
        return length;
    }

    private void Bind()
    {
        _objects?.PutBack();
        _rig = Find<Rig>();
        _objects = _rig is null && _controller is not null ? new MovedObjects(_controller, Object) : null;
        Show();
    }

    private void Show()
    {
        _rig?.Expect(this);
        _objects?.Show(this);
    }

    private void Request(string state, int layer, float at, float fade, bool isCut)
    {
        if (FindState(state, layer) is { } found)
            _layers[layer].Request(found, at, fade, isCut);
    }

    private AnimatorState? FindState(string name, int layer)
    {
        var state = IsLayer(layer) ? _controller!.Layers[layer].Find(name) : null;
        if (state is null)
            WarnOfMissing(name, layer);
        return state;
    }

    private int FindLayer(string state)
    {
        for (var layer = 0; layer < _layers.Length; layer++)
        {
            if (HasState(state, layer))
                return layer;
        }

        WarnOfMissing(state, layer: 0);
        return -1;
    }

    private void WarnOfMissing(string state, int layer) =>
        Log.Warning($"{_controller?.Name ?? "An animator without a controller"} has no state \"{state}\" on layer {layer}", this);

    private bool IsLayer(int layer) => layer >= 0 && layer < _layers.Length;
}
