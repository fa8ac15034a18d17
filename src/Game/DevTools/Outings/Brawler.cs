using Velmoor.Engine.Animation;
using Velmoor.Engine.Drawing;
using Velmoor.Engine.Drawing.Effects;
using Velmoor.Engine.Drawing.Materials;
using Velmoor.Engine.Drawing.Models;

namespace Velmoor.Game.DevTools.Outings;

/// <summary>Hits one opponent, again and again. Nobody gets hurt.</summary>
public sealed class Brawler : Component
{
    private const float Blow = 0.5f; // the normalized time at which a blow lands
    private const float FlashSeconds = 0.08f;

    private readonly PropertyBlock _flash = new();
    private Animator _animator = null!;
    private Model _model = null!;
    private ParticleSystem _sparks = null!;
    private GroundMark _warning = null!;
    private float _nextAt;
    private float _flashUntil;
    private bool _strikes;

    public Brawler? Opponent { get; set; }

    protected override void OnStarted()
    {
        _animator = Get<Animator>();
        _model = Get<Model>();
        _flash.SetColor(MaterialProperty.EmissionColor, Color.White);
        _sparks = Template.Named("HitFX").Instantiate(Object).Get<ParticleSystem>();
        _sparks.Transform.LocalPosition = Vector3.UnitY * _model.Plan.Height * 0.5f;
        _warning = Object.AddChild("Warning", new GroundMark { Radius = 0.6f, Enabled = false });
        _nextAt = Time.Now + Dice.Range(0f, 2f);
    }

    protected override void OnFrameUpdate()
    {
        if (Opponent is null)
            return;

        Transform.Forward = (Opponent.Transform.Position - Transform.Position).Flat();
        if (_flashUntil > 0f && Time.Now >= _flashUntil)
        {
            _model.SetPropertyBlock(null);
            _flashUntil = 0f;
        }

        var state = _animator.CurrentState();
        _warning.Enabled = _strikes && state.IsName("Attack");
        _warning.Fill = state.NormalizedTime / Blow;
        if (_warning.Enabled && state.NormalizedTime >= Blow)
        {
            _strikes = false;
            Opponent.Suffer();
        }

        if (Time.Now < _nextAt)
            return;
        _nextAt = Time.Now + Dice.Range(0.9f, 1.8f);
        _strikes = true;
        _animator.CrossFadeInSeconds("Attack", 0.08f);
    }

    private void Suffer()
    {
        _sparks.Play();
        _model.SetPropertyBlock(_flash);
        _flashUntil = Time.Now + FlashSeconds;
        _strikes = false;
        _animator.Play("TakeDamage");
    }
}
