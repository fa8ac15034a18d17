/*
 * Lets two duellists strike in turn on a repeating timer, going through the lessons in enum order,
 * and circles the pair between blows while both can act; a turn only starts the swing, and the
 * blow is resolved when the swing calls back.
 */
namespace Velmoor.Game.DevTools.Labs;

/// <summary>Two who circle each other and take turns, one lesson after the other.</summary>
public sealed class Duel : Component
{
    private const float SecondsATurn = 1.7f;
    private const float DegreesASecond = 24f;

    private static readonly Lesson[] Lessons = Enum.GetValues<Lesson>();

    private int _turn;

    public required Duellist First { get; init; }
    public required Duellist Second { get; init; }
    public Lesson Begins { get; init; }

    protected override void OnStarted()
    {
        _turn = (int)Begins;
        CallEvery(0.5f, SecondsATurn, TakeTurn);
    }

    protected override void OnFrameUpdate()
    {
        if (First.CanAct && Second.CanAct)
            Transform.LocalRotation *= Angle.AroundUp(DegreesASecond * Time.Delta); // bleeding hurts those who move
    }

    private void TakeTurn()
    {
        var (attacker, defender) = _turn % 2 == 0 ? (First, Second) : (Second, First);
        if (!attacker.CanAct)
            (attacker, defender) = (defender, attacker);
        if (!attacker.CanAct)
            return;

        // The count moves on only when somebody attacks, so a turn on which neither can act
        // repeats its lesson later.
        var lesson = Lessons[_turn++ % Lessons.Length];
        // Granted before the swing, because the rules look for the buff when the blow lands.
        if (lesson == Lesson.Shield)
            defender.Buffs.Grant("Shield");
        attacker.Attack(defender, () => attacker.Hit(defender, lesson));
    }
}
