using Velmoor.Engine.Drawing.Effects;
using Velmoor.Engine.Sprites;
using Velmoor.Engine.Ui;
using Velmoor.Game.Hud;
using Velmoor.Game.Levels;
using Velmoor.Game.Missions.Views;
using Velmoor.Game.Ui;
using Velmoor.Game.Ui.Widgets;

namespace Velmoor.Game.Heroes.Views.Skills;

/// <summary>A slot of the HUD. It shows how its skill is doing, for the hero casts by himself. A tap explains it.</summary>
public sealed class SkillCard_Equipped_Gameplay : SkillCard_Equipped
{
    private const float MinimumCastingIndicatorVisibleDuration = 0.2f;

    private static readonly PanelLook EmptyLook = Palette.StickRing with { Radius = 27f, EdgeWidth = 3f };
    private static readonly PanelLook LockedLook = EmptyLook with { Edge = Palette.Dark.WithAlpha(0.3f) };

    private SkillControllerBase? _controller;
    private float _castingIndicatorVisibleUntil;
    private bool _castingIndicatorHidePending;
    private (float Seconds, bool HasDecimal, int Charges)? _written;

    /// <summary>Darkens the part of the card that has not recharged yet.</summary>
    public required Image CooldownBG { get; init; }
    public required Label CooldownText { get; init; }
    public required Label ChargeText { get; init; }
    public required ParticleSystem CooldownReducedEffect { get; init; }

    public bool IsCastingShown => Card.IsChosen;

    protected override void OnLateFrameUpdate()
    {
        if (_castingIndicatorHidePending && Time.UnscaledNow >= _castingIndicatorVisibleUntil)
            HideCastingIndicator();
    }

    protected override void OnDeactivated() => BindWithSkillController(null);

    public static string FormatCooldownText(float timeRemaining) => timeRemaining.ToString(timeRemaining > 1f ? "F0" : "F1", PlayerCulture.Current);

    public override void RefreshView()
    {
        base.RefreshView();
        Card.Foot.Text = "";
        if (SkillData is null)
            Card.Panel.Look = IsCurrentSlotUnlocked() ? EmptyLook : LockedLook;
    }

    public override void BaseButtonPress()
    {
        base.BaseButtonPress();
        if (!IsCurrentSlotUnlocked())
            OnLockPanelButtonPress();
        else if (SkillData is null)
            MenuButtonsManager.Instance?.SkillsButton.Click();
        else if (QuietMoment.IsHunted())
            HintViewManager.PlayRawMessage(Translate.T("SkillView/CastsByHimself"));
        else
            SkillInventoryView.ShowPreview(SkillData);
    }

    /// <param name="controller">Null for a slot whose skill is not in play.</param>
    public void BindWithSkillController(SkillControllerBase? controller)
    {
        if (controller == _controller)
            return;

        _controller?.OnSkillRefreshed -= RefreshActionSkillView;
        _controller?.OnSkillCooldownReduced -= PlayCooldownReducedEffect;
        (_controller, _written) = (controller, null);
        (CooldownBG.Fill, CooldownText.Text, ChargeText.Text) = (new Fill(0f), "", "");
        HideCastingIndicator();
        if (controller is null)
            return;

        controller.OnSkillRefreshed += RefreshActionSkillView;
        controller.OnSkillCooldownReduced += PlayCooldownReducedEffect;
        RefreshActionSkillView(controller);
    }

    internal static SkillCard_Equipped_Gameplay Add(SceneObject parent, string name)
    {
        var card = Card.Add(parent, name, 111f);
        card.Icon.Filling(15f);
        var padlock = Kit.Icon(card.Object, "Locked", "Lock", 42f);
        (padlock.Color, padlock.Shadow) = (Palette.Cream.WithAlpha(0.45f), Color.Clear);
        var veil = new Image { Sprite = new PanelSprite(27f), Color = Palette.Dark.WithAlpha(0.58f), Fill = new Fill(0f), CatchesPointer = false };
        var numbers = Letters.Caption with { Size = 50f, Wrap = false };
        return card.Object.Add(new SkillCard_Equipped_Gameplay
        {
            Card = card,
            LockPanel = padlock.Object,
            CooldownBG = card.Object.AddChild("Cooldown", veil),
            CooldownText = Kit.Label(card.Object, "Seconds", "", numbers, Color.White, outline: 4.5f),
            ChargeText = Kit.Label(card.Object, "Charges", "", numbers with { Size = 36f }, Palette.Gold, outline: 4f)
                .Sized(42f, 45f).At(Spot.BottomRight),
            EquipmentNotMatchWarning = AddWarning(card),
            CooldownReducedEffect = MissionSparks.Add(card.Object, playsAtOnce: false, size: 0.4f),
        });
    }

    /// <summary>Comes every frame of a recharge, so texts are written only when they may read differently.</summary>
    private void RefreshActionSkillView(SkillControllerBase skill)
    {
        var (charges, seconds) = (skill.GetCurrentCharges(), skill.GetCooldownRemaining());
        CooldownBG.Fill = new Fill(charges > 0 ? 0f : 1f - skill.GetCooldownRatio(), FillSide.Top);
        RefreshCastingIndicator(skill.isCasting);
        var hasDecimal = seconds <= 1f;
        var shown = (MathF.Round(seconds, hasDecimal ? 1 : 0), hasDecimal, charges);
        if (_written == shown)
            return;

        _written = shown;
        CooldownText.Text = charges > 0 ? "" : FormatCooldownText(seconds);
        ChargeText.Text = skill.GetMaxCharges() > 1 ? $"{charges}" : "";
    }

    /// <summary>Even a cast of one frame is seen.</summary>
    private void RefreshCastingIndicator(bool isCasting)
    {
        if (isCasting && (!IsCastingShown || _castingIndicatorHidePending))
            _castingIndicatorVisibleUntil = Time.UnscaledNow + MinimumCastingIndicatorVisibleDuration;
        Card.IsChosen |= isCasting;
        _castingIndicatorHidePending = IsCastingShown && !isCasting;
    }

    private void HideCastingIndicator() => (Card.IsChosen, _castingIndicatorHidePending) = (false, false);

    private void PlayCooldownReducedEffect(SkillControllerBase skill)
    {
        CooldownReducedEffect.StopAndClear();
        CooldownReducedEffect.Play();
    }
}
