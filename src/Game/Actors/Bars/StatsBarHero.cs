using Velmoor.Engine.Sprites;
using Velmoor.Engine.Text;
using Velmoor.Engine.Ui;
using Velmoor.Game.Heroes;
using Velmoor.Game.Ui;
using Velmoor.Game.Ui.Following;

namespace Velmoor.Game.Actors.Bars;

/// <summary>The hero's bar, with the segments of his shield, a golden rim while nothing can hurt him, and the skill he has just cast.</summary>
public sealed class StatsBarHero : StatsBarBase
{
    private const float Width = 160f;

    private (int Min, int Max)? _attack;

    public required Box ShieldBase { get; init; }
    public required Image ShieldFill { get; init; }
    public required Label ShieldText { get; init; }
    public required SceneObject SeperatorContainer { get; init; }
    public required FillBar_Seperator ManaBar { get; init; }
    public required SceneObject MainWeaponBarObject { get; init; }
    public required SceneObject ImmuneEffectObject { get; init; }
    public required CastSkillPopup CastSkill { get; init; }

    protected override void OnFrameUpdate() => ImmuneEffectObject.Active = Actor is { IsDamageImmune: true };

    public void SetShieldView()
    {
        var (shield, max) = (Math.Max(0, Actor!.GetStat("Shield").GetFinalValueInt()), Actor.GetStat("MaxShield").GetFinalValueInt());
        ShieldBase.Object.Active = max >= 1;
        if (max < 1)
            return;

        Separators.Show(SeperatorContainer, max - 1);
        ShieldBase.Resize(width: Math.Clamp(max * 18f, 30f, 180f));
        ShieldText.Text = $"{shield}/{max}";
        ShieldFill.Fill = new Fill(Share(shield, max));
    }

    public void PlayCastSkill(Sprite? icon)
    {
        if (icon is not null && ActiveAndEnabled)
            CastSkill.Play(icon);
    }

    public void SetManaView(int castCost)
    {
        ManaBar.Object.Active = true;
        ManaBar.SetView(Actor!.GetStat("Mana").GetFinalValueInt(), Actor.GetStat("MaxMana").GetFinalValueInt(), castCost);
    }

    public void SetMainWeaponBar(bool visible) => MainWeaponBarObject.Active = visible;

    protected override void WriteAttack()
    {
        if (Actor is HeroBase hero && StatsSnapshot.GetAttack(hero) is var attack && attack != _attack)
            (_attack, Body.Attack.Text) = (attack, attack.Max > 0 ? $"{attack.Min}-{attack.Max}" : Translate.T("Hud/NoWeapon"));
    }

    [Template("StatsBarHero")]
    private static void Build(SceneObject root)
    {
        var immune = new Image { Sprite = new PanelSprite(22f), Color = Color.Hex(0xFFE15A), CatchesPointer = false };
        root.AddChild("Immune", immune).Filling(-6f);
        var body = BarBody.Add(root, Width, 34f, Color.Hex(0x5DBE3C), letters: 31f);
        body.Level.Object.Active = false; // he has no level of his own
        Kit.Icon(body.Attack.Object, "Icon", "Attack", 34f).At(Spot.Right, 36f).CatchesPointer = false;

        var shield = BarBody.AddTrack(root, "Shield", 20f).Sized(54f, 20f).At(Spot.Top, 0f, 23f);
        var mana = BarBody.AddTrack(root, "Mana", 14f).Sized(Width, 14f).At(Spot.Bottom, 0f, -16f).Object;
        var weapon = BarBody.AddTrack(root, "MainWeapon", 10f).Sized(Width, 10f).At(Spot.Bottom, 0f, -28f).Object;
        immune.Object.Active = shield.Object.Active = mana.Active = weapon.Active = false;

        root.Add(new StatsBarHero
        {
            Body = body,
            ShieldBase = shield.Box,
            ShieldFill = BarBody.AddFill(shield.Object, "Fill", Color.Hex(0x5FB3F2), 20f),
            SeperatorContainer = shield.Object.AddChild("Separators", new Box()).Object,
            ShieldText = BarBody.AddText(shield.Object, "Count", 26f, TextAlign.Start).Sized(90f, 20f).At(Spot.Right, 96f, 4f),
            ManaBar = mana.Add(new FillBar_Seperator
            {
                FillImage = BarBody.AddFill(mana, "Fill", Color.White, 14f),
                SeperatorContainer = mana.AddChild("Separators", new Box()).Object,
            }),
            MainWeaponBarObject = weapon,
            ImmuneEffectObject = immune.Object,
            CastSkill = CastSkillPopup.Add(root),
        });
        root.Add(new HeroBarFollower { Body = body, UiLayer = ScreenSpaceLayers.HeroBar });
    }
}
