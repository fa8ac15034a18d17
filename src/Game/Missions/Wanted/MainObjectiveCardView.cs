using Velmoor.Engine.Sound;
using Velmoor.Engine.Sprites;
using Velmoor.Engine.Text;
using Velmoor.Engine.Tweens;
using Velmoor.Engine.Ui;
using Velmoor.Game.Actors;
using Velmoor.Game.Actors.Rows;
using Velmoor.Game.Levels.Guidance;
using Velmoor.Game.Levels.Rows;
using Velmoor.Game.Ui;
using Velmoor.Game.Ui.Widgets;

namespace Velmoor.Game.Missions.Wanted;

/// <summary>The poster of one wanted foe.</summary>
public sealed class MainObjectiveCardView : UiComponent
{
    public static readonly Color HiddenTargetColor = Color.Hex(0x595959);

    private const float StampFall = 48f;
    private static readonly Color StampInk = Color.Hex(0xC93B35);

    public required CharacterData Foe { get; init; }
    public required Panel Paper { get; init; }

    /// <summary>Leads to the foe until it is beaten.</summary>
    public required Button Button { get; init; }
    public required Image TargetIcon { get; init; }
    public required SceneObject UnknownLabel { get; init; }
    public required SceneObject CurrentTargetDeco { get; init; }
    public required CanvasGroup AreaIcon { get; init; }
    public required CanvasGroup RewardText { get; init; }
    public required CanvasGroup DefeatedPanel { get; init; }
    public required CanvasGroup Stamp { get; init; }

    public bool IsStamped => DefeatedPanel.Object.Active;

    public void Bind(CharacterData? next)
    {
        var progress = WantedList.GetProgress(Foe);
        var isMet = progress is { Encountered: true };
        var isCompleted = progress is { Defeated: true }; // a boss is paid for once the hero has left his room
        var isNext = Foe == next;
        TargetIcon.Color = isMet ? Color.White : HiddenTargetColor;
        UnknownLabel.Active = !isMet;
        CurrentTargetDeco.Active = isNext;
        Paper.Look = isNext ? Palette.MarkedPanel : Palette.Panel;
        DefeatedPanel.Object.Active = Stamp.Object.Active = isCompleted;
        Button.Interactable = !isCompleted;
        AreaIcon.Alpha = isCompleted ? 0f : 1f; // it keeps its room, where the stamp comes down
        RewardText.Alpha = isCompleted ? 0f : 1f;
    }

    /// <summary>Brings the stamp down on a poster that <see cref="IsStamped"/>.</summary>
    public Tween PlayDefeatPresentation(float afterSeconds)
    {
        var panel = DefeatedPanel.Transform;
        var stamp = Stamp.Transform;
        var rest = Stamp.Box.AnchoredPosition;
        DefeatedPanel.Alpha = Stamp.Alpha = 0f;
        panel.LocalScale = new Vector3(1.8f);
        stamp.LocalScale = new Vector3(2.2f);

        return new Sequence()
            .Wait(afterSeconds + 0.12f)
            .Append(Tween.Value(0f, 1f, 0.16f, alpha => DefeatedPanel.Alpha = alpha).With(Ease.OutQuad))
            .Join(panel.ScaleTo(Vector3.One, 0.32f).With(Ease.OutBack))
            .Append(() => Stamp.Alpha = 1f)
            .Append(Tween.Value(rest + Vector2.UnitY * StampFall, rest, 0.15f, place => Stamp.Box.AnchoredPosition = place).With(Ease.InExpo))
            .Join(stamp.ScaleTo(new Vector3(0.82f), 0.15f).With(Ease.InExpo))
            .Append(static () => Audio.Play("interface/Stamp"))
            .Append(stamp.ScaleTo(new Vector3(1.07f), 0.075f).With(Ease.OutQuad))
            .Join(Transform.ShakeScale(new Vector3(0.06f), 0.12f, swings: 8))
            .Append(stamp.ScaleTo(Vector3.One, 0.09f).With(Ease.OutSine))
            .Unscaled().On(this);
    }

    internal static MainObjectiveCardView Add(SceneObject parent, CharacterData foe)
    {
        var poster = Kit.In(parent).Panel(foe.Key, padding: 21f);
        var frame = poster.Object.AddChild("Frame", new Panel { Look = FrameOf(foe.IsBoss) }).Sized(280f, 280f).Object;
        var icon = frame.AddChild("Target", new Image { Sprite = WantedList.LoadEnemyIcon(foe) ?? Sprite.None, KeepsAspect = true })
            .Filling(8f);
        var unknown = Kit.Label(frame, "Unknown", "Missions/WantedUnknown", Letters.Title with { Size = 72f }, Palette.Cream, outline: 5f)
            .Filling();
        poster.Text("CharacterNames/" + foe.Key, "Name", Letters.Heading with { Size = 44f, Align = TextAlign.Center });
        var crime = Terms.Find($"CharacterNames/{foe.Key}_Poster") ?? "";
        poster.Text(crime, "Crime", Letters.Centered with { VerticalAlign = TextAlign.Start }, Palette.FadedInk).Flexible(height: 1f);

        var area = AreaData.Find(foe.AppearArea.Trim());
        var place = poster.Row("Area", spacing: 9f);
        place.Icon(Icons.Find("AreaView/" + area?.IconPath.Trim()), 60f);
        place.Text(area is null ? "" : AreaData.GetTranslatedAreaName(area.Key), "Name");
        var reward = poster.Text(WantedList.GetRewardSummary(foe), "Reward", Letters.Caption with { Size = 44f });

        var next = poster.Object.AddChild("Next", new Panel { Look = Palette.Banner with { Radius = 24f } }).Sized(140f, 66f)
            .At(Spot.TopLeft, -6f, 6f);
        Kit.Label(next.Object, "Text", "Missions/WantedNext", Letters.Caption with { Size = 36f }, Palette.Cream, outline: 3f).Filling();
        var veil = poster.Object.AddChild("Defeated", new Image { Sprite = new PanelSprite(27f), Color = Palette.Dark.WithAlpha(0.2f) })
            .Filling();
        var card = poster.Object.Add(new MainObjectiveCardView
        {
            Foe = foe,
            Button = poster.AsButton(),
            Paper = poster.Object.Get<Panel>(),
            TargetIcon = icon,
            UnknownLabel = unknown.Object,
            CurrentTargetDeco = next.Object,
            AreaIcon = place.Object.Add<CanvasGroup>(),
            RewardText = reward.Object.Add<CanvasGroup>(),
            DefeatedPanel = veil.Object.Add<CanvasGroup>(),
            Stamp = AddStamp(poster.Object),
        });
        card.Button.OnClick.Wire(card.TellWhere);
        return card;
    }

    private void TellWhere()
    {
        var foe = Foe;
        Directions.Give(WantedList.FindMission(foe), () => WantedList.GetProgress(foe) is { Defeated: true }, FindInParents<MainObjectiveView>()!);
    }

    private static PanelLook FrameOf(EnemyType rank) => Palette.Cards[rank switch { EnemyType.Boss => 5, EnemyType.MidBoss => 4, _ => 2 }];

    private static CanvasGroup AddStamp(SceneObject poster)
    {
        var look = new PanelLook(Palette.Cream.WithAlpha(0.9f), StampInk) { Radius = 18f, EdgeWidth = 9f, HasShine = false };
        var stamp = poster.AddChild("Stamp", new Panel { Look = look }).Sized(350f, 108f).At(Spot.Bottom).Object;
        stamp.Get<Box>().Pivot = new Vector2(0.5f);
        stamp.Get<Box>().AnchoredPosition = new Vector2(0f, 88f); // over the area and the reward, clear of the crime
        stamp.Transform.LocalRotation = Angle.Around(Vector3.UnitZ, 7f);
        Kit.Label(stamp, "Text", "Missions/WantedStamp", Letters.Title with { Size = 66f }, StampInk).Filling(12f);
        return stamp.Add<CanvasGroup>();
    }
}
