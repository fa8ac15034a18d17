using QV.Buffs;
using Velmoor.Engine.Drawing.Materials;
using Velmoor.Game.Abilities;
using Velmoor.Game.Abilities.Rows;

namespace Velmoor.Game.Actors.Views;

/// <summary>Shows the statuses that older abilities cause, and gives a character the colour of its newest poison or fire.</summary>
public sealed class StatusEffectView : Component
{
    private readonly List<Ability> _activeViews = [];
    private readonly List<object> _statusColorOrder = []; // abilities and buffs, the oldest first
    private readonly Dictionary<string, SceneObject> _effects = [];
    private CharacterActor? _actor;

    [field: ThreadStatic]
    private static Material StoneSkinMaterial => field ??= MakeStoneSkin();

    public Color FreezedColor { get; set; } = Color.Hex(0x2A5A9C);
    public Color PoisonColor { get; set; } = Color.Hex(0x7BC944, 0x58);
    public Color IgnitedColor { get; set; } = Color.Hex(0xFF7A2E, 0x38); // thin: a boss burns for most of its fight

    public bool HasFreezeVisual => _activeViews.Exists(ability => KeyOf(ability) == "Freeze") || Actor.HasNativeControlBuff(freezeOnly: true);

    private CharacterActor Actor => _actor ??= FindInParents<CharacterActor>(includeInactive: true)!;
    private CharacterView View => Actor.View;

    protected override void OnCreated() => Actor.OnDoAbility.Add(SetView);

    protected override void OnTeardown()
    {
        Actor.OnDoAbility.Remove(SetView);
        foreach (var ability in _activeViews)
            ability.OnAbilityEnded -= ClearView;
    }

    /// <summary>Some buffs show nothing until they have ticked.</summary>
    public static bool Ready(Buff? buff) => buff?.RootBuffData is not (null or KivBuffData { ShowAfterFirstTick: true, HasTicked: false });

    public static string StatusType(Buff buff) =>
        buff.RootBuffData!.Key is "Poison" or "Ignite" or "Freeze" ? buff.RootBuffData.Key : buff.RootBuffData.GetRuntimeEffectType();

    public bool ShouldSuppressStunView() => Actor.IsEliteOrBoss;

    public void RestoreActiveStatusColors()
    {
        RefreshColorOrder();
        if (_statusColorOrder.FindLast(static source => KeyOf(source) is "Poison" or "Ignite") is { } newest)
            Actor.SetColor(MaterialProperty.MatCapColor, KeyOf(newest) == "Poison" ? PoisonColor : IgnitedColor);
        else
            View.RestorePropertyOfAll(MaterialProperty.MatCapColor);

        if (_statusColorOrder.Exists(static source => KeyOf(source) == "Freeze"))
            Actor.SetColor(MaterialProperty.StatusEmission, FreezedColor);
    }

    private static string KeyOf(object source) => source is Buff buff ? StatusType(buff) : ((Ability)source).abilityData.Key;

    private static Material MakeStoneSkin()
    {
        var stone = Material.Standard.Copy("StoneSkin");
        stone.SetColor(MaterialProperty.StatusColor, Color.Hex(0x8C8A90));
        stone.Color = Color.Hex(0xB4B4BC);
        return stone;
    }

    private void RefreshColorOrder()
    {
        var buffs = Actor.ActiveBuffs;
        for (var i = _statusColorOrder.Count - 1; i >= 0; i--)
        {
            if (_statusColorOrder[i] is Buff buff ? !buffs.Contains(buff) || !Ready(buff) : !_activeViews.Contains(_statusColorOrder[i]))
                _statusColorOrder.RemoveAt(i);
        }

        for (var i = 0; i < buffs.Count; i++)
        {
            if (Ready(buffs[i]) && !_statusColorOrder.Contains(buffs[i]))
                _statusColorOrder.Add(buffs[i]);
        }
    }

    private void SetView(Ability ability)
    {
        if (_activeViews.Contains(ability))
            return;

        _activeViews.Add(ability);
        _statusColorOrder.Add(ability);
        ability.OnAbilityEnded += ClearView;
        switch (KeyOf(ability))
        {
            case "Stun" when !ShouldSuppressStunView():
                SpawnFX("Stun", View.StatusEffectHead);
                Actor.animator.Play(CharacterActor.ANIMSTATENAME_STUN);
                break;
            case "Freeze" or "Invincible" or "Bleed":
                SpawnFX(KeyOf(ability), View.StatusEffectBody);
                break;
            case "StoneSkinBoost":
                View.SetRendersToNewMaterial(StoneSkinMaterial);
                break;
        }

        View.RefreshCombinedBuffVisuals();
    }

    private void ClearView(Ability ability)
    {
        _activeViews.Remove(ability);
        ability.OnAbilityEnded -= ClearView;
        var key = KeyOf(ability);
        ReturnFX(key);
        if (key == "Stun" && !ShouldSuppressStunView() && !Actor.IsDead && !Actor.HasNativeControlBuff(freezeOnly: false))
            Actor.animator.Play(CharacterActor.ANIMSTATENAME_DEFAULT);
        if (key == "StoneSkinBoost")
            View.ReturnMaterialsToDefault();

        View.RefreshCombinedBuffVisuals();
    }

    private void SpawnFX(string status, Transform marker)
    {
        if (_effects.ContainsKey(status))
            return;

        var effect = _effects[status] = PoolingSystem.Instance.GetObjectFromPool(Template.Named(status + "FX"), childOfPoolingSystem: false);
        effect.SetParent(KivStatusFxAttachments.GetTarget(this, marker).Object, keepWorldPlacement: false);
        effect.Transform.LocalPosition = Vector3.Zero;
        effect.Transform.LocalRotation = Quaternion.Identity;
        effect.Transform.LocalScale = Vector3.One;
    }

    /// <summary>Under a hidden anchor an effect counts as idle, so somebody else may have rented it since.</summary>
    private void ReturnFX(string status)
    {
        if (_effects.Remove(status, out var effect) && effect.Exists() && Get<KivStatusFxAttachments>().Carries(effect))
            PoolingSystem.Instance.ReturnObjectToPool(effect, 0f, childOfPoolingSystem: true);
    }
}
