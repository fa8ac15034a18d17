/*
 * Checks what a BuffEffectView shows for a victim: tint, glow and warning in the property block of
 * a Surface, and BuffVisual objects in the scene. The constructor builds the victim with a "Look"
 * child that holds surface and view, and initializes the view with the victim as its owner. Apart
 * from the fade, which is called directly, the tests act on the victim by granting or removing
 * buffs or raising its events, then read the surface or the scene. Victim passes its container's
 * events through, which is how the view hears of a buff.
 */
using QV.BuffViews;
using QV.Buffs;
using QV.CharacterViews;
using QV.Pooling;
using Velmoor.Engine.Drawing;
using Velmoor.Engine.Drawing.Effects;
using Velmoor.Engine.Drawing.Materials;

namespace QV.Tests.BuffViews;

public class BuffEffectViewTests : IDisposable
{
    private static readonly Template Flames = new("Flames", root => root.Add(new ParticleSystem()));

    /// <summary>
    /// Field initializers run from top to bottom, so the host exists before the victim's scene
    /// object is made.
    /// </summary>
    private readonly GameHost _game = new();
    private readonly Victim _victim = new SceneObject("Victim").Add(new Victim());
    private readonly Surface _body;

    public BuffEffectViewTests()
    {
        // A path other than "Flames" gives null, which the "Nowhere" row uses to make a load fail.
        BuffViewSettings.LoadPrefab = path => path == "Flames" ? Flames : null;
        var look = _victim.Object.AddChild("Look");
        _body = look.Add(new Surface());
        look.Add(new CharacterViewBase());
        look.Add(new BuffEffectView()).Initialize(_victim);
    }

    /// <summary>
    /// Counts the whole scene, so it also sees visuals that have left the victim; FindAllInChildren
    /// sees just those still on it.
    /// </summary>
    private static int Visuals => Scene.FindAll<BuffVisual>().Count;

    public void Dispose() => _game.Dispose();

    [Fact]
    public void The_newest_buff_with_a_colour_tints_and_the_newest_with_a_glow_glows()
    {
        var red = _victim.Buffs.Grant("Red");
        _victim.Buffs.Grant("Glow");
        // The newest of the three but without colours, so it must not hide the two before it.
        _victim.Buffs.Grant("Plain");
        Assert.Equal("#FF0000 #00FF00", Look());
        var blue = _victim.Buffs.Grant("Blue");
        Assert.Equal("#0000FF #00FF00", Look());
        // Without blue the tint falls back to red, the next newest with a colour; without red it
        // turns transparent while the glow stays.
        _victim.Buffs.RemoveInstance(blue);
        Assert.Equal("#FF0000 #00FF00", Look());
        _victim.Buffs.RemoveInstance(red);
        Assert.Equal("#00000000 #00FF00", Look());
        _victim.Buffs.Clear();
        // With no buff left the block is taken off altogether rather than filled with neutral
        // values.
        Assert.False(_body.HasPropertyBlock);

        string Look()
        {
            var values = new PropertyBlock();
            _body.GetPropertyBlock(values);
            return $"{values.GetColor(MaterialProperty.StatusColor)} {values.GetColor(MaterialProperty.StatusEmission)}";
        }
    }

    [Theory]
    [InlineData(false)]
    [InlineData(true)]
    public void Each_stack_has_its_visual_which_may_finish_where_it_was(bool hasPool)
    {
        if (hasPool)
            new SceneObject("Pool").Add(new PoolingSystem { UsePooling = true });
        _victim.Buffs.Grant("Burn");
        var burn = _victim.Buffs.Grant("Burn")!;
        Assert.Equal(2, _victim.Object.FindAllInChildren<BuffVisual>().Count);

        _victim.Transform.Position = Vector3.UnitX;
        _victim.Buffs.RemoveInstance(burn);
        Assert.Single(_victim.Object.FindAllInChildren<BuffVisual>());
        Assert.Equal(3, Visuals); // one burns, one goes out, one shows the end
        // Both loose visuals last about 3 seconds: they are there at 2.9 and gone at 3.1, and the
        // burning one remains.
        _game.Run(2.9f);
        Assert.Equal(3, Visuals);
        _game.Run(0.2f);
        Assert.Equal(1, Visuals);

        var log = new List<string>();
        Log.Listen(line => log.Add(line.Text));
        // A prefab that can't be loaded costs one log line and no exception.
        _victim.Buffs.Grant("Lost");
        Assert.Equal(["Failed to load buff visual prefab: Nowhere"], log);

        _victim.OnDestroyed.Invoke();
        Assert.Empty(_victim.Object.FindAllInChildren<BuffVisual>());
        _victim.Buffs.Grant("Burn"); // it no longer listens
        Assert.Empty(_victim.Object.FindAllInChildren<BuffVisual>());
    }

    [Fact]
    public void The_warning_grows_and_stays_until_the_attacker_is_hurt()
    {
        _victim.Warn();
        _game.Run(0.25f);
        // A quarter of a second in, the value is about half way to 25, and the range leaves room
        // for the frame length. At 1.25 seconds it rests at exactly 25.
        Assert.InRange(Warning(), 11f, 14f);
        _game.Run(1f);
        Assert.Equal(25f, Warning());
        _victim.OnTakeDamage.Invoke();
        Assert.False(_body.HasPropertyBlock);

        float Warning()
        {
            var values = new PropertyBlock();
            _body.GetPropertyBlock(values);
            return values.GetFloat(MaterialProperty.Warning);
        }
    }

    [Theory]
    [InlineData(0.5f, 0.2f)]
    [InlineData(0f, 0.8f)] // not even one frame of the start
    public void A_fade_begins_at_its_start_unless_it_takes_no_time(float seconds, float atOnce)
    {
        var layered = new Material("Layered");
        layered.SetFloat(CharacterViewBase.Layer1AlphaProperty, 1f);
        _body.SharedMaterials = [layered];
        _body.Get<BuffEffectView>().PlayLayer1AlphaFade(0.2f, 0.8f, seconds);
        Assert.Equal(atOnce, Alpha());
        // 0.6 seconds outlast the fade of 0.5, so both cases must rest on the end value.
        _game.Run(0.6f);
        Assert.Equal(0.8f, Alpha());

        float Alpha()
        {
            var values = new PropertyBlock();
            _body.GetPropertyBlock(values);
            return values.GetFloat(CharacterViewBase.Layer1AlphaProperty);
        }
    }

    /// <summary>
    /// A fighter that owns a real BuffContainer fed from Rows; a key without a row resolves to null
    /// through Array.Find.
    /// </summary>
    private sealed class Victim : Fighter, IBuffViewOwner
    {
        private static readonly BuffData[] Rows =
        [
            new() { Key = "Red", StatusEffectColorHex = "#FF0000" },
            new() { Key = "Blue", StatusEffectColorHex = "blue" },
            new() { Key = "Glow", StatusEmissiveColorHex = "#00FF00" },
            new() { Key = "Plain" },
            new() { Key = "Burn", BuffStartVisualPrefabPath = "Flames", BuffEndVisualPrefabPath = "Flames" },
            new() { Key = "Lost", BuffStartVisualPrefabPath = "Nowhere" },
        ];

        /// <summary>
        /// The accessors hand a subscriber straight to the container, so Buffs must be set before
        /// anyone subscribes; the constructor sees to that.
        /// </summary>
        public event Action<Buff>? OnBuffAdded { add => Buffs.OnBuffAdded += value; remove => Buffs.OnBuffAdded -= value; }
        public event Action<Buff>? OnBuffRemoved { add => Buffs.OnBuffRemoved += value; remove => Buffs.OnBuffRemoved -= value; }
        public event Action? OnAboutToAttack;
        /// <summary>
        /// Empty accessors satisfy the interface but drop the subscriber, so this event can't reach
        /// the view.
        /// </summary>
        public event Action? OnAboutToAttackCleared { add { } remove { } }
        public event Action<bool>? OnVisibilityChanged { add { } remove { } }

        public BuffContainer Buffs { get; }
        public IReadOnlyList<Buff> ActiveBuffs => Buffs.ActiveBuffs;
        public EventList OnGameActorInitialize { get; } = new();
        public EventList OnTakeDamage { get; } = new();
        public EventList OnDestroyed { get; } = new();

        public Victim() => Buffs = new BuffContainer(this, key => Array.Find(Rows, row => row.Key == key));

        public void Warn() => OnAboutToAttack?.Invoke();
    }
}
