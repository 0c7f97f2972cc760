using System.Globalization;

namespace Backend;

/// <summary>The file that holds the players is damaged, empty or gone. The message is a sentence for whoever sits at this machine.</summary>
public sealed class DamagedPlayersException : IOException
{
    readonly Action useCopy,
        beginAnew;

    internal DamagedPlayersException(string file, DateTime? copied, Action useCopy, Action beginAnew, Action? useOther)
        : base(
            copied is not { } moment ? $"{file} is damaged. Go on from a backup, or move the file away to begin with new players."
            : useOther is null ? string.Create(CultureInfo.InvariantCulture, $"{file} is damaged. The game has kept a copy of it, from {moment:d MMMM, HH:mm}.")
            : string.Create(
                CultureInfo.InvariantCulture,
                $"{file} isn't the file that the game has left there. Of that one it has a copy, from {moment:d MMMM, HH:mm}."
            )
        ) => (HasCopy, this.useCopy, this.beginAnew, UseOther) = (copied is not null, useCopy, beginAnew, useOther);

    public bool HasCopy { get; }

    /// <summary>
    /// Goes on with the file, which is sound and only another one than before: a backup perhaps. The copy stays beside it, under another
    /// name. Null when it is damaged.
    /// </summary>
    public Action? UseOther { get; }

    /// <summary>Puts the copy in the place of the file, which stays beside it. Only while no server runs on its folder.</summary>
    /// <exception cref="IOException">The disk takes nothing.</exception>
    public void UseCopy() => useCopy();

    /// <summary>The next start makes a new file. The damaged one and the copy stay beside it, under other names.</summary>
    /// <inheritdoc cref="UseCopy" path="/exception"/>
    public void BeginAnew() => beginAnew();
}
